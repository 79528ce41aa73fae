pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Commerce
import Tarsil.Widgets

// Whether the plan is in order, and what can be done if not.
AppDialogFrame {
    id: root

    required property SubscriptionIndicator indicator
    readonly property bool warning: indicator.warning

    objectName: "subscription-status-dialog"
    closeName: "subscription-status-close"
    spoken: Array.from(indicator.reasons, reason => reason.text).join("\n")
    title: warning ? qsTrId("subscriptionWarningTitle") : qsTrId("subscriptionStatusNormalTitle")
    icon: warning ? "notifications" : "verified"
    accent: warning ? "#FF3B57" : "#17B86A"
    maximumWidth: 430
    spacing: 10

    Repeater {
        model: root.indicator.reasons

        Notice {
            required property var modelData

            text: modelData.text
            news: ""
            icon: modelData.icon
            accent: root.accent
        }
    }

    SubscriptionActionRow {
        Layout.topMargin: Theme.gap
        place: "subscription"
        plan: root.indicator.plan
        onChosen: root.close()
    }
}
