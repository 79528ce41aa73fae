import QtQuick
import Tarsil.Account
import Tarsil.App
import Tarsil.Backend
import Tarsil.Appearance
import Tarsil.Widgets

// The login page until somebody is signed in, then the home.
FocusScope {
    id: root

    required property AccountControllers account
    required property ApiStatusController apiStatus
    required property AppearanceController appearance
    required property Component home
    // The page on which he signs in, while it is shown.
    readonly property SignInFrame signIn: (stage.item as SignInPages)?.page ?? null
    readonly property Shell shell: stage.item as Shell
    readonly property int messageShift: signIn ? signIn.messageShift : shell ? shell.messageShift : 0

    signal supportWanted

    Loader {
        id: stage

        anchors.fill: parent
        focus: true
        sourceComponent: {
            switch (root.account.session.stage) {
            case AuthSessionController.SignInStage.login: return login
            case AuthSessionController.SignInStage.home: return root.home
            default: return checking
            }
        }
        onLoaded: {
            (item as Item).focus = true
            entrance.restart()
        }

        NumberAnimation on opacity {
            id: entrance

            from: 0
            to: 1
            duration: Theme.moveTime
        }
    }

    // A Loader takes no bound components.
    // qmllint disable unqualified
    Component {
        id: login

        SignInPages {
            account: root.account
            apiStatus: root.apiStatus
            appearance: root.appearance
            onSupportWanted: root.supportWanted()
        }
    }

    Component {
        id: checking

        LoadingStageScreen { login: root.account.login }
    }
    // qmllint enable unqualified
}
