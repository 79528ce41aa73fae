import QtQuick

// One of several choices beside each other. ChoiceChips has a row of them.
Pressable {
    id: control

    property bool selected: false

    implicitHeight: Math.max(34, implicitContentHeight + topPadding + bottomPadding)
    horizontalPadding: 16
    verticalPadding: 6
    Accessible.role: Accessible.RadioButton
    Accessible.checked: selected

    contentItem: ButtonLabel {
        text: control.text
        font: Theme.textFont(13, 600)
        icon: control.icon.name
        busy: control.busy
        shrinks: true
        ink: control.selected ? Theme.primary : Theme.onSurfaceVariant
    }

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        radius: height / 2
        color: control.selected ? Theme.secondaryContainer : "transparent"
        border.width: control.selected ? 0 : 1
        border.color: Theme.line
    }
}
