import QtQuick.Layouts
import Tarsil.Widgets

// Asks before somebody signs out.
AppDialogFrame {
    id: root

    objectName: "account-logout-dialog"
    title: qsTrId("logoutConfirmTitle")
    icon: "logout"
    accent: Theme.error
    closeButton: false
    maximumWidth: 400

    AppText {
        Layout.fillWidth: true
        text: qsTrId("logoutConfirmMessage")
        color: Theme.onSurfaceVariant
    }

    actions: [
        TextButton {
            objectName: "account-logout-cancel-button"
            text: qsTrId("cancel")
            onClicked: root.answer(false)
        },
        FilledButton {
            objectName: "account-logout-confirm-button"
            text: qsTrId("logoutAccount")
            onClicked: root.answer(true)
        }
    ]
}
