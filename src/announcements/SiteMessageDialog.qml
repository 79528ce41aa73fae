import QtQuick.Layouts
import Tarsil.Widgets

// The whole text of a message that ran along the dashboard.
AppDialogFrame {
    id: root

    required property string message

    spoken: message
    icon: "notifications_active"
    closeButton: false
    maximumWidth: 520
    bodyHeight: Math.min(0.6 * (window?.height ?? 0), 420)
    onAccepted: answer(true)

    SelectableText {
        Layout.fillWidth: true
        text: root.message
        color: Theme.onSurfaceVariant
    }

    actions: FilledButton {
        objectName: "marquee-acknowledge"
        text: qsTrId("subscriptionEntryReminderDismiss")
        onClicked: root.answer(true)
    }
}
