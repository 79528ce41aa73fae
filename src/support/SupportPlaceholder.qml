import QtQuick
import Tarsil.Support
import Tarsil.Widgets

// In place of a chat that couldn't be loaded, or that there isn't.
Item {
    id: root

    required property SupportChatCache chat

    Column {
        anchors.horizontalCenter: parent.horizontalCenter
        y: Math.max(12, (parent.height - height) / 2 - 32)
        width: Math.min(340 * Theme.scale, parent.width - 48)
        spacing: 20

        AppIcon {
            anchors.horizontalCenter: parent.horizontalCenter
            name: root.chat.available ? "cloud_off" : "support_agent"
            size: 72
            color: Theme.outline
        }

        AppText {
            objectName: "customer-service-failure"
            width: parent.width
            text: root.chat.available ? qsTrId("supportLoadFailed") : qsTrId("featureComingSoon")
            font: Theme.bodyLarge
            lineHeight: Theme.lineHeight
            horizontalAlignment: Text.AlignHCenter
            onVisibleChanged: if (visible) Speech.say(text)
        }

        FilledButton {
            objectName: "customer-service-failed-open-browser"
            anchors.horizontalCenter: parent.horizontalCenter
            visible: root.chat.available
            text: qsTrId("supportOpenBrowser")
            icon.name: "open_in_new"
            onClicked: root.chat.openSupportChatInBrowser()
        }

        IconButton {
            objectName: "customer-service-failed-retry"
            anchors.horizontalCenter: parent.horizontalCenter
            visible: root.chat.available
            size: 48
            icon.name: "refresh"
            text: qsTrId("retry")
            ink: Theme.primary
            fill: Theme.secondaryContainer
            onClicked: root.chat.page.retry()
        }
    }
}
