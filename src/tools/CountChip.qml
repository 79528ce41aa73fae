import QtQuick
import Tarsil.Widgets

// A short fact, perhaps with an icon.
Rectangle {
    id: root

    required property string text
    property string icon

    implicitWidth: row.width + 24
    implicitHeight: row.height + 12
    radius: height / 2
    color: Theme.overlayTile

    Row {
        id: row

        anchors.centerIn: parent
        spacing: 6

        AppIcon {
            anchors.verticalCenter: parent.verticalCenter
            visible: name !== ""
            name: root.icon
            size: 16
        }

        AppText {
            text: root.text
            font: Theme.textFont(13, 600)
        }
    }
}
