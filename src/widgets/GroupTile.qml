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

    background: Item {
        // Corners in the middle of a group lie outside the row and are cut off.
        Item {
            anchors.fill: parent
            clip: true

            Rectangle {
                y: control.first ? 0 : -radius
                width: parent.width
                height: parent.height - y + (control.last ? 0 : radius)
                visible: control.pressable
                radius: Theme.groupRadius
                color: Qt.tint(control.ground,
                               Qt.alpha(Theme.onSurface, control.down ? 0.12 : control.hovered ? 0.08 : 0))
            }
        }

        Divider {
            x: 14
            anchors.bottom: parent.bottom
            width: parent.width - 28
            visible: control.pressable && !control.last
        }

        Rectangle {
            anchors.fill: parent
            anchors.margins: 4
            radius: Theme.groupRadius - 4
            color: "transparent"

            FocusRing {
                control: control
                inside: true
            }
        }
    }
}
