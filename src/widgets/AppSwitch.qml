import QtQuick

// Shows whether something is on, and asks for the other: if that is refused, it stays as it is. The text names it for
// assistive tools and isn't shown: the row around it says it already.
Pressable {
    id: control

    property bool value: false
    // From 0 (off) to 1 (on).
    property real glide: value ? 1 : 0

    signal toggled(value: bool)

    implicitWidth: 52
    implicitHeight: 32
    isOn: value
    steps: true
    onClicked: toggled(!value)

    Behavior on glide { NumberAnimation { duration: Theme.changeTime; easing.type: Easing.OutCubic } }

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        radius: height / 2
        color: Qt.tint(Theme.surfaceContainerHighest, Qt.alpha(Theme.primary, control.glide))
        // Off, it would be lost on a row under the pointer.
        border.width: 1
        border.color: Qt.alpha(Theme.outline, 0.5 * (1 - control.glide))
    }

    contentItem: Item {
        Rectangle {
            x: (parent.height - width) / 2 + control.glide * (parent.width - parent.height)
            anchors.verticalCenter: parent.verticalCenter
            width: parent.height * (0.5 + 0.25 * control.glide)
            height: width
            radius: width / 2
            color: Qt.tint(Theme.outline, Qt.alpha(Theme.onPrimary, control.glide))
        }
    }
}
