import QtQuick
import QtQuick.Layouts
import Tarsil.Account
import Tarsil.AccountCentre
import Tarsil.Announcements
import Tarsil.Appearance
import Tarsil.Commerce
import Tarsil.Support
import Tarsil.Widgets

// Who is signed in, with which plan, and the quick buttons.
Item {
    id: root

    required property AccountCentreControllers controllers
    readonly property AccountHeaderController account: controllers.header
    readonly property bool compact: width < 720
    readonly property bool tiny: width < 360

    objectName: "tarsil-global-account-header"
    implicitHeight: compact ? 68 : Math.max(82, lines.implicitHeight + 18)

    AppearancePopups {
        id: popups

        appearance: root.controllers.appearance
    }

    Rectangle {
        anchors.bottom: parent.bottom
        width: parent.width
        height: 1
        color: Theme.line
    }

    RowLayout {
        anchors.fill: parent
        anchors.leftMargin: root.compact ? 16 : 30
        anchors.rightMargin: anchors.leftMargin
        spacing: 0

        AccountAvatar {
            objectName: "tarsil-global-account-avatar"
            Layout.rightMargin: 11
            size: root.compact ? 44 : 52
        }

        ColumnLayout {
            id: lines

            spacing: 0

            AppText {
                objectName: "tarsil-global-account-email"
                Layout.fillWidth: true
                text: root.account.email
                font: Theme.textFont(root.compact ? 14 : 16, 900)
                maximumLineCount: 1
            }

            AppText {
                objectName: "tarsil-global-account-plan"
                Layout.fillWidth: true
                Layout.topMargin: 3
                visible: !root.compact
                text: root.account.plan
                font: Theme.bodySmall
                color: Theme.onSurfaceVariant
                maximumLineCount: 1
            }

            AppText {
                objectName: "tarsil-global-next-plan-reset"
                Layout.fillWidth: true
                Layout.topMargin: 2
                visible: !root.compact && text !== ""
                text: root.account.reset
                font: Theme.textFont(11, 700)
                color: Theme.primary
                maximumLineCount: 1
            }
        }

        SubscriptionStatusIndicator {
            Layout.rightMargin: root.tiny ? 2 : root.compact ? 4 : 10
            size: root.tiny ? 36 : root.compact ? 40 : 44
            status: root.controllers.commerce.planStatus
        }

        HeaderButton {
            id: language

            objectName: "tarsil-mobile-language"
            visible: !root.compact
            icon.name: "translate"
            text: qsTrId("language")
            onClicked: popups.openLanguages(language)
        }

        HeaderButton {
            id: theme

            objectName: "tarsil-mobile-theme"
            compact: root.compact
            icon.name: "palette"
            text: qsTrId("theme")
            onClicked: popups.openThemes(theme)
        }

        HeaderButton {
            visible: !root.compact
            enabled: false
            icon.name: "card_giftcard"
            text: qsTrId("notAvailableYet")
            Accessible.ignored: true
        }

        HeaderButton {
            objectName: "account-support"
            compact: root.compact
            visible: !root.tiny
            icon.name: "headset_mic"
            text: qsTrId("onlineSupport")
            onClicked: root.controllers.support.chat.openSupportChatSheet()
        }

        AnnouncementsButton {
            visible: !root.tiny
            compact: root.compact
            announcements: root.controllers.announcements.announcements
        }
    }
}
