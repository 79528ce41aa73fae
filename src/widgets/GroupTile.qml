import QtQuick

// A row of a group with round outer corners. `pressable: false` makes it flat, as while it is dragged.
ListRow {
    id: control

    // Its place in the group.
    property bool first: true
    property bool last: true

    horizontalPadding: 16
    titleFont: Theme.bodyLarge
    ground: selected ? Theme.secondaryContainer : Theme.surfaceContainer

    // Corners in the middle of a group lie outside the row and are cut off.
    background: Item {
        clip: true

        ControlGround {
            y: control.first ? 0 : -radius
            width: parent.width
            height: parent.height - y + (control.last ? 0 : radius)
            visible: control.pressable
            control: control
            ink: Theme.onSurface
            radius: Theme.groupRadius
            color: control.ground
            ringInside: true
        }

        Rectangle {
            x: 14
            anchors.bottom: parent.bottom
            width: parent.width - 28
            height: 1
            visible: control.pressable && !control.last
            color: Theme.line
        }
    }
}
