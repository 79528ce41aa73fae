import Tarsil.Dashboard
import Tarsil.Widgets

// Measures the latencies of all nodes of the current group.
IconButton {
    required property DashboardController dashboard

    objectName: "latency-test"
    text: qsTrId("delayTest")
    icon.name: "refresh"
    enabled: dashboard.testable
    busy: dashboard.testing
    onBusyChanged: if (!busy && activeFocus) Speech.say(dashboard.latencyText)
    onClicked: dashboard.testLatency()
}
