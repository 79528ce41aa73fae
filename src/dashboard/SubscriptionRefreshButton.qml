import Tarsil.Dashboard
import Tarsil.Widgets

// Asks the backend for the plan's figures anew.
IconButton {
    required property PlanController plan

    objectName: "tarsil-dashboard-traffic-refresh"
    size: 34
    text: qsTrId("refreshSubscription")
    icon.name: "refresh"
    enabled: plan.refreshable
    busy: plan.refreshing
    onClicked: plan.refresh()
}
