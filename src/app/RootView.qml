import QtQuick
import Tarsil.Backend
import Tarsil.Settings
import Tarsil.State
import Tarsil.Widgets

// What the window shows once the program has started: the page, and above it dialogs and short messages.
Rectangle {
    id: root

    required property SettingsControllers settings
    required property BackendControllers backend
    required property Dialogs dialogs
    required property ToastHost toasts

    anchors.fill: parent
    color: Theme.page

    HomePage {
        anchors.fill: parent
        focus: true
        settings: root.settings
        apiStatus: root.backend.status
    }

    DialogHost { dialogs: root.dialogs }

    ToastLayer {
        toasts: root.toasts
        topOffset: App.state.overlayTopOffsetProvider
    }
}
