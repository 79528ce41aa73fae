import QtQuick.Layouts
import Tarsil.Widgets

// Asks before the program signs in again with the saved session.
AppDialogFrame {
    id: root

    objectName: "restore-online-dialog"
    title: qsTrId("restoreOnline")
    icon: "cloud_sync"
    closeButton: false
    maximumWidth: 420

    AppText {
        Layout.fillWidth: true
        text: qsTrId("offlineEntryHint")
        color: Theme.onSurfaceVariant
        lineHeight: Theme.lineHeight
    }

    actions: [
        TextButton {
            objectName: "restore-online-cancel-button"
            text: qsTrId("cancel")
            onClicked: root.answer(false)
        },
        FilledButton {
            objectName: "restore-online-button"
            text: qsTrId("restoreOnline")
            onClicked: root.answer(true)
        }
    ]
}
