import Tarsil.Widgets

// What a sign-in page is for.
FilledButton {
    id: control

    implicitHeight: Math.max(70, implicitContentHeight + topPadding + bottomPadding)
    large: true
    iconLast: true
    radius: 16

    // Below the button alone.
    SoftShadow {
        z: -2
        x: 8
        y: 8
        width: control.width - 16
        height: control.height - 8
        radius: control.radius
        elevation: 7
        opacity: Theme.dark ? 0.4 : 0.24
    }
}
