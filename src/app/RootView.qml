import QtQuick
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
    required property Dialogs dialogs
    required property ToastHost toasts

    anchors.fill: parent
    color: Theme.page

    Shell {
        objectName: "shell"
        anchors.fill: parent
        focus: true
        navigation: root.navigation
        // qmllint disable unqualified
        header: Item {
            implicitHeight: 56

            QuickButtons {
                anchors.right: parent.right
                anchors.rightMargin: 20
                anchors.verticalCenter: parent.verticalCenter
                settings: root.settings
                apiStatus: root.backend.status
            }
        }
        // qmllint enable unqualified
    }

    DialogHost { dialogs: root.dialogs }

    ToastLayer {
        toasts: root.toasts
        topOffset: App.state.overlayTopOffsetProvider
    }
}
