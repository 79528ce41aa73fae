import QtQuick
import QtQuick.Layouts
import Tarsil.Support
import Tarsil.Widgets

// While the chat loads longer than usual: what one can do besides waiting.
Rectangle {
    id: root

    required property SupportChatCache chat
    readonly property bool stacked: width < 700 * Theme.scale

    implicitHeight: content.implicitHeight + 20
    color: Theme.faint(Theme.waiting)

    GridLayout {
        id: content

        x: 24
        y: 10
        width: parent.width - x - 12
        columns: root.stacked ? 2 : 3
        columnSpacing: Theme.rowGap
        rowSpacing: 0

        AppIcon {
            Layout.alignment: root.stacked ? Qt.AlignTop : Qt.AlignVCenter
            name: "schedule"
            color: Theme.legible(Theme.waiting)
        }

        AppText {
            Layout.fillWidth: true
            text: qsTrId("supportLoadingSlow")
            Accessible.role: Accessible.AlertMessage
        }

        WrapRow {
            Layout.column: root.stacked ? 1 : 2
            Layout.leftMargin: root.stacked ? -14 : 0
            Layout.fillWidth: root.stacked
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
}
