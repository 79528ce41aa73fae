import QtQuick
import Tarsil.Support
import Tarsil.Widgets

// While the chat loads longer than usual: what one can do besides waiting.
Rectangle {
    id: root

    required property SupportChatCache chat
    // Whether the buttons stand below the words.
    readonly property bool stacked: width < 700 * Theme.scale

    implicitHeight: stacked ? actions.y + actions.height + 6 : Math.max(words.height, actions.height) + 20
    color: Theme.faint(Theme.waiting)

    AppIcon {
        x: 24
        y: words.y
        name: "schedule"
        color: Theme.legible(Theme.waiting)
    }

    AppText {
        id: words

        x: 56
        y: root.stacked ? 12 : (root.height - height) / 2
        width: (root.stacked ? root.width - 24 : actions.x - Theme.rowGap) - x
        text: qsTrId("supportLoadingSlow")
        Accessible.role: Accessible.AlertMessage
        onVisibleChanged: if (visible) Speech.say(text)
    }

    WrapRow {
        id: actions

        x: root.stacked ? words.x - 14 : root.width - width - 10
        y: root.stacked ? words.y + words.height + 4 : (root.height - height) / 2
        width: root.stacked ? root.width - x - 10 : implicitWidth
        spacing: 0

        TextButton {
            objectName: "customer-service-retry"
            text: qsTrId("retry")
            onClicked: root.chat.page.retry()
        }

        TextButton {
            objectName: "customer-service-open-browser"
            text: qsTrId("supportOpenBrowser")
            onClicked: root.chat.openSupportChatInBrowser()
        }
    }
}
