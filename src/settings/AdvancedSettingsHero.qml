pragma ComponentBehavior: Bound

import QtQuick
import Tarsil.Widgets

// The head of the page, beside three large faint icons where there is room.
PageHeader {
    id: root

    readonly property bool roomy: width >= 720

    height: Math.max(144, implicitHeight)
    title: qsTrId("advancedSettings")
    subtitle: qsTrId("advancedSettingsSubtitle")
    pictureWidth: roomy ? tiles.width + 36 : 0

    picture: Row {
        id: tiles

        anchors.right: parent?.right
        anchors.rightMargin: 36
        anchors.verticalCenter: parent?.verticalCenter
        visible: root.roomy
        spacing: 16

        Repeater {
            model: [
                { icon: "tune", size: 100, rotation: -4.6 },
                { icon: "settings", size: 126, rotation: 2.3 },
                { icon: "dns", size: 100, rotation: 4.6 }
            ]

            Rectangle {
                id: tile

                required property var modelData

                anchors.verticalCenter: parent?.verticalCenter
                width: modelData.size
                height: width
                radius: 0.28 * width
                rotation: modelData.rotation
                color: Qt.alpha(Theme.primary, 0.05)
                antialiasing: true

                AppIcon {
                    anchors.centerIn: parent
                    name: tile.modelData.icon
                    size: tile.width / 2
                    color: Theme.primary
                    opacity: 0.25
                }
            }
        }
    }
}
