import QtQuick.Layouts
import Tarsil.Commerce
import Tarsil.Widgets

// When the traffic begins anew by itself, before somebody pays for that.
AppDialogFrame {
    id: root

    required property SubscriptionActions plan
    readonly property string caution: plan.resetsBeforeEnd ? qsTrId("subscriptionTrafficExpiresAtReset") : ""

    objectName: "subscription-reset-notice-dialog"
    title: qsTrId("subscriptionResetNoticeTitle")
    spoken: plan.resetSchedule + "\n" + caution
    icon: "info"
    closeButton: false
    maximumWidth: 430
    onAccepted: answer(true)

    AppText {
        objectName: "subscription-reset-schedule"
        Layout.fillWidth: true
        text: root.plan.resetSchedule
        font: Theme.rowTitle
        lineHeight: Theme.lineHeight
    }

    AppText {
        Layout.fillWidth: true
        visible: text !== ""
        text: root.caution
        color: Theme.onSurfaceVariant
        lineHeight: Theme.lineHeight
    }

    actions: [
        TextButton {
            objectName: "subscription-reset-cancel"
            text: qsTrId("cancel")
            onClicked: root.answer(false)
        },
        FilledButton {
            objectName: "subscription-reset-continue"
            text: qsTrId("subscriptionResetContinue")
            onClicked: root.answer(true)
        }
    ]
}
