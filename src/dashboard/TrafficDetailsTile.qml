import QtQuick
import QtQuick.Layouts
import Tarsil.Dashboard
import Tarsil.Widgets

// What is left of the plan's traffic.
DashboardTile {
    id: root

    required property PlanController plan

    objectName: "tarsil-desktop-traffic-details"

    ColumnLayout {
        anchors.fill: parent
        anchors.margins: 14
        spacing: 8

        RowLayout {
            spacing: 11

            RoundBadge {
                icon: "pie_chart"
                accent: Theme.primary
            }

            AppText {
                Layout.fillWidth: true
                text: qsTrId("trafficDetails")
                font: Theme.rowTitle
                maximumLineCount: 1
            }

            SubscriptionRefreshButton {
                Layout.rightMargin: -6
                plan: root.plan
            }
        }

        TrafficAmounts {
            Layout.fillWidth: true
            amounts: root.plan.amounts
        }

        ProgressLine {
            Layout.fillWidth: true
            implicitHeight: 5
            color: Theme.line
            value: root.plan.usage
            Accessible.name: qsTrId("usedTrafficLabel")
        }
    }
}
