import QtQuick
import Tarsil.Account
import Tarsil.App
import Tarsil.Backend
import Tarsil.Settings
import Tarsil.State
import Tarsil.Widgets

// What the window shows once the program has started: the page, and above it dialogs and short messages.
Rectangle {
    id: root

    required property Navigation navigation
    required property SettingsControllers settings
    required property BackendControllers backend
    required property AccountControllers account
    required property Dialogs dialogs
    required property ToastHost toasts

    anchors.fill: parent
    color: Theme.page

    SignInGate {
        id: gate

        anchors.fill: parent
        focus: true
        account: root.account
        apiStatus: root.backend.status
        appearance: root.settings.appearance

        // qmllint disable unqualified
        home: Shell {
            objectName: "shell"
            navigation: root.navigation
            header: AccountHeaderBar {
                account: root.account.header
                onLanguageWanted: opener => gate.popups.openLanguages(opener)
                onThemeWanted: opener => gate.popups.openThemes(opener)
            }
            banner: OfflineModeBanner { mode: root.account.offline }
            foot: Column {
                spacing: 10

                OfflineModePanel {
                    width: parent.width
                    mode: root.account.offline
                }

                LogoutTile {
                    width: parent.width
                    account: root.account.header
                }
            }
        }
        // qmllint enable unqualified
    }

    DialogHost { dialogs: root.dialogs }

    ToastLayer {
        toasts: root.toasts
        topOffset: App.state.overlayTopOffsetProvider + gate.messageShift
        middle: gate.signIn ? gate.signIn.middle : 0
    }
}
