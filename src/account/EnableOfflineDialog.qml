import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// Tells what offline mode means before it begins.
AppDialogFrame {
    id: root

    objectName: "offline-dialog"
    title: qsTrId("enableOfflineTitle")
    subtitle: qsTrId("enableOfflineDescription")
    icon: "wifi_off"
    maximumWidth: 620

    Rectangle {
        Layout.fillWidth: true
        implicitHeight: lines.implicitHeight + 36
        radius: Theme.radius
        color: Theme.tile

        ColumnLayout {
            id: lines

            x: 18
            y: 18
            width: parent.width - 36
            spacing: 14

            AppText {
                Layout.fillWidth: true
                text: qsTrId("offlineModeDescriptionTitle")
                font: Theme.rowTitle
            }

            Line { icon: "storage"; text: qsTrId("offlineCacheContinues") }
            Line { icon: "wifi_off"; text: qsTrId("offlineNoUpdates") }
            Line { icon: "check"; text: qsTrId("offlineNetworkTools") }
        }
    }

    actions: [
        TextButton {
            text: qsTrId("cancel")
            onClicked: root.answer(false)
        },
        FilledButton {
            objectName: "enable-offline-mode-button"
            text: qsTrId("enableOfflineAction")
            icon.name: "wifi_off"
            onClicked: root.answer(true)
        }
    ]

    component Line: RowLayout {
        id: line

        required property string icon
        required property string text

        spacing: 12

        AppIcon {
            Layout.alignment: Qt.AlignTop
            name: line.icon
            color: Theme.primary
        }

        AppText {
            Layout.fillWidth: true
            text: line.text
            font: Theme.description
            lineHeight: Theme.lineHeight
        }
    }
}
