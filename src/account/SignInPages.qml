import QtQuick
import Tarsil.Account
import Tarsil.Appearance
import Tarsil.Backend
import Tarsil.Widgets

// The login page, and above it the pages for who can't log in yet.
PageStack {
    id: root

    required property AccountControllers account
    required property ApiStatusController apiStatus
    required property AppearanceController appearance
    readonly property SignInFrame page: currentItem as SignInFrame

    signal supportWanted

    component Change: NumberAnimation {
        property: "shift"
        duration: Theme.moveTime
        easing.type: Easing.OutCubic
    }

    requests: account.help.pages
    background: Rectangle { color: Theme.surface }
    initialItem: LoginPage {
        login: root.account.login
        help: root.account.help
        apiStatus: root.apiStatus
        appearance: root.appearance
        onSupportWanted: root.supportWanted()
    }

    Keys.onPressed: event => event.accepted = (event.key === Qt.Key_Back || event.matches(StandardKey.Back)) && back()
    Keys.onEscapePressed: event => event.accepted = back()

    pushEnter: Transition { Change { from: 30; to: 0 } }
    pushExit: Transition { Change { from: 0; to: -30 } }
    popEnter: Transition { Change { from: -30; to: 0 } }
    popExit: Transition { Change { from: 0; to: 30 } }

    TapHandler {
        acceptedButtons: Qt.BackButton
        onTapped: root.back()
    }
}
