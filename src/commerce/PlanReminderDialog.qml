import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// That a plan is about to run out. The answer is whether its user wants no more of these.
AppDialogFrame {
    id: root

    required property var lines

    objectName: "subscription-entry-reminder-dialog"
    title: qsTrId("subscriptionEntryReminderTitle")
    spoken: lines.join("\n")
    icon: "notifications"
    closeButton: false
    maximumWidth: 408
    spacing: Theme.gap
    onAccepted: answer(false)

    Repeater {
        model: root.lines

        AppText {
            required property string modelData
            required property int index

            Layout.fillWidth: true
            text: modelData
            font: index ? Theme.bodyMedium : Theme.rowTitle
            color: index ? Theme.onSurfaceVariant : Theme.onSurface
            lineHeight: Theme.lineHeight
        }
    }

    AppText {
        Layout.fillWidth: true
        Layout.topMargin: Theme.gap
        text: qsTrId("subscriptionEntryReminderDontRemindScope")
        font: Theme.bodySmall
        color: Theme.onSurfaceVariant
        lineHeight: Theme.lineHeight
    }

    actions: [
        TextButton {
            objectName: "subscription-entry-reminder-dont-remind"
            text: qsTrId("subscriptionEntryReminderDontRemind")
            onClicked: root.answer(true)
        },
        FilledButton {
            objectName: "subscription-entry-reminder-close"
            text: qsTrId("subscriptionEntryReminderDismiss")
            onClicked: root.answer(false)
        }
    ]
}
