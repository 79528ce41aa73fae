import QtQuick
import QtQuick.Layouts
import Tarsil.Dashboard
import Tarsil.Widgets

// Whether the connection runs, and how long the way to the current node takes.
CompactCard {
    id: root

    required property DashboardController dashboard

    objectName: "tarsil-mobile-node-card"

    GridLayout {
        id: head

        // Where the longer state would squeeze the title, both have a line of its own: nothing jumps.
        readonly property real longest: Math.max(TextWidth.of(qsTrId("connected"), Theme.badge),
                                                 TextWidth.of(qsTrId("disconnected"), Theme.badge))
        readonly property bool tight: title.implicitWidth + longest + 101 > root.availableWidth

        columns: 4
        columnSpacing: 6
        rowSpacing: 6

        AppIcon {
            name: "wifi"
            color: Theme.good
        }

        AppText {
            id: title

            Layout.fillWidth: true
            text: qsTrId("connectionStatus")
            font: Theme.rowTitle
            wrapMode: Text.NoWrap
        }

        LatencyTestButton {
            Layout.topMargin: -4
            Layout.bottomMargin: -4
            Layout.rightMargin: head.tight ? -6 : 0
            Layout.columnSpan: head.tight ? 2 : 1
            size: 34
            dashboard: root.dashboard
        }

        StatusChip {
            Layout.row: head.tight ? 1 : 0
            Layout.column: head.tight ? 1 : 3
            Layout.columnSpan: head.tight ? 3 : 1
            started: root.dashboard.started
        }
    }

    RowLayout {
        spacing: Theme.rowGap

        HoverHandler { id: pointer }

        SettingsIconBadge {
            icon: "speed"
            accent: Theme.good
            size: 42

            HoverHint {
                text: qsTrId("referenceDelayExplanation")
                wanted: pointer.hovered
            }
        }

        ColumnLayout {
            spacing: 0

            AppText {
                Layout.fillWidth: true
                text: qsTrId("referenceStandardizedDelay")
                font: Theme.bodySmall
                color: Theme.onSurfaceVariant
            }

            AppText {
                objectName: "tarsil-mobile-connection-delay"
                Layout.fillWidth: true
                text: root.dashboard.latencyText
                font: Theme.textFont(20, 800)
                color: Theme.legibleLarge([Theme.onSurfaceVariant, "#e84c4c", Theme.good, Theme.primary, "#f29c38"][root.dashboard.latencyGrade])
            }
        }
    }
}
