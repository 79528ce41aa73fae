import QtQuick
import Tarsil.Dashboard
import Tarsil.Widgets

// How long the way to the current node takes.
MetricTile {
    id: root

    required property DashboardController dashboard
    readonly property bool failed: dashboard.latency < 0

    objectName: "tarsil-desktop-latency"
    icon: "equalizer"
    accent: [Theme.onSurfaceVariant, "#e84c4c", Theme.good, Theme.information, "#f29c38"][dashboard.latencyGrade]
    label: qsTrId("referenceStandardizedDelay")
    value: failed ? qsTrId("timeout") : dashboard.latency ?? "--"
    unit: failed ? "" : qsTrId("millisecondsShort")
    footnote: dashboard.latency === null ? qsTrId("notTested") : ""
    hint: qsTrId("referenceDelayExplanation")

    LatencyScale {
        width: parent.width
        y: (parent.height - height) * 0.55
        visible: root.dashboard.latency !== null
        latency: root.dashboard.latency ?? 0
        color: root.accent
        ground: Theme.tile
    }
}
