import QtQuick
import Tarsil.App
import Tarsil.State
import Tarsil.Widgets

// What the window shows once the program has started: the page, and above it dialogs and short messages.
Rectangle {
    id: root

    required property Navigation navigation
    required property Dialogs dialogs
    required property ToastHost toasts

    anchors.fill: parent
    color: Theme.page

    Shell {
        objectName: "shell"
        anchors.fill: parent
        focus: true
        navigation: root.navigation
    }

    DialogHost { dialogs: root.dialogs }

    ToastLayer {
        toasts: root.toasts
        topOffset: App.state.overlayTopOffsetProvider
    }
}
