import QtQuick
import Tarsil.Widgets

// A page in the "My" sheet.
Pressable {
    id: control

    property bool selected: false
    property bool marked: false

    implicitHeight: width / 1.05
    padding: 4

    contentItem: Item {
        Column {
            anchors.centerIn: parent
            width: parent.width
            spacing: 8

            AppIcon {
                anchors.horizontalCenter: parent.horizontalCenter
                name: control.icon.name
                dot: control.marked
                dotName: control.objectName + "-mark"
                size: 28
                color: control.selected ? Theme.primary : Theme.onSurfaceVariant
            }

            UnbrokenText {
                width: parent.width
                text: control.text
                full: Theme.steadyFont(13, control.selected ? 700 : 500)
                horizontalAlignment: Text.AlignHCenter
                maximumLineCount: 2
                Accessible.ignored: true
            }
        }
    }

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        ringInside: true
        color: control.selected ? Theme.secondaryContainer : Theme.surfaceContainerHigh
    }
}
