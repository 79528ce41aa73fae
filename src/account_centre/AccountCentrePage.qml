import QtQuick
import QtQuick.Layouts
import Tarsil.Account
import Tarsil.AccountCentre
import Tarsil.Support
import Tarsil.Widgets

// Who is signed in, what he has, and from where else somebody signed in.
ScrollPage {
    id: root

    required property AccountCentreControllers controllers
    readonly property AccountCenterController account: controllers.account
    readonly property OfflineModePanelController mode: controllers.commerce.account.offline
    readonly property bool compact: Window.width <= Theme.compactWidth
    readonly property real room: width - 2 * side

    objectName: "tarsil-personal-center-scroll"
    refreshable: !mode.offline
    refreshing: account.refreshing
    onRefresh: {
        account.refresh()
        controllers.support.tickets.refresh()
    }

    head: PageHeader {
        Layout.minimumHeight: 150
        title: qsTrId("personalCenter")
        subtitle: qsTrId("accountCenterSubtitle")
        icon: "account_circle"
        seal: "verified_user"
    }

    OfflineFeatureCard {
        visible: root.mode.offline
        mode: root.mode
    }

    StatusView {
        objectName: "account-error-state"
        Layout.fillWidth: true
        Layout.preferredHeight: 320 * Theme.scale
        visible: !root.mode.offline && !root.account.loaded
        busy: !root.account.failed || root.account.refreshing
        icon: "person_off"
        text: busy ? "" : qsTrId("userInfoFailed")
        action: busy ? "" : qsTrId("retry")
        actionIcon: "refresh"
        actionName: "retry-account-button"
        next: content
        onTriggered: root.account.refresh()
    }

    ColumnLayout {
        id: content

        visible: !root.mode.offline && root.account.loaded
        spacing: Theme.panelGap

        Notice {
            objectName: "account-outdated"
            visible: root.account.failed
            icon: "cloud_off"
            accent: Theme.waiting
            text: qsTrId("userInfoFailed")
            news: visible && !root.account.refreshing ? text : ""

            NextStop { next: services }

            TextButton {
                objectName: "retry-account-button"
                text: qsTrId("retry")
                icon.name: "refresh"
                busy: root.account.refreshing
                onClicked: root.account.refresh()
            }
        }

        GridLayout {
            columns: !root.compact && root.room >= 1040 ? 2 : 1
            columnSpacing: Theme.panelGap
            rowSpacing: Theme.panelGap

            ProfilePlanCard {
                Layout.fillHeight: true
                account: root.account
            }

            WalletCard {
                Layout.fillHeight: true
                balance: root.account.balance
            }
        }

        // What stands here shares a row where there is room.
        GridLayout {
            id: services

            readonly property bool paired: !root.compact && root.room >= 760 && visibleChildren.length > 1

            Layout.preferredHeight: paired ? Math.max(460 * Theme.scale, implicitHeight) : -1
            columns: paired ? 2 : 1
            columnSpacing: Theme.panelGap
            rowSpacing: Theme.panelGap

            PasswordChangeCard {
                Layout.fillHeight: true
                account: root.account
            }

            TicketListCard {
                Layout.fillHeight: true
                tickets: root.controllers.support.tickets
            }
        }

        LoginIpSection {
            logins: root.controllers.logins
        }
    }

    TextButton {
        objectName: "account-logout-button"
        Layout.fillWidth: true
        Layout.minimumHeight: 56
        visible: root.compact
        large: true
        dangerous: true
        radius: 18
        fill: Qt.alpha(Theme.errorContainer, 0.22)
        outline: Qt.alpha(Theme.error, 0.45)
        text: qsTrId("logoutAccount")
        icon.name: "logout"
        busy: root.controllers.header.leaving
        onClicked: root.controllers.header.confirmLogout()
    }
}
