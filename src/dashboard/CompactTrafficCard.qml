pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Commerce
import Tarsil.Dashboard
import Tarsil.Widgets

// The plan's traffic, and what flows now.
CompactCard {
    id: root

    required property DashboardControllers controllers
    readonly property PlanController plan: controllers.plan

    component Rate: Rectangle {
        id: tile

        required property string label
        required property string icon
        required property color accent
        required property var rate
        readonly property font figureFont: Theme.textFont(15, 800)

        Layout.fillWidth: true
        Layout.preferredWidth: 1
        implicitHeight: row.implicitHeight + 20
        radius: 12
        color: Theme.tile

        RowLayout {
            id: row

            x: 10
            y: 10
            width: parent.width - 20
            spacing: 9

            RoundBadge {
                icon: tile.icon
                accent: tile.accent
                strong: true
            }

            ColumnLayout {
                spacing: 0

                AppText {
                    Layout.fillWidth: true
                    text: tile.label
                    font: Theme.textFont(11, 400)
                    color: Theme.onSurfaceVariant
                    maximumLineCount: 1
                }

                AppText {
                    objectName: tile.objectName + "-value"
                    Layout.fillWidth: true
                    text: `${tile.rate.value}${tile.rate.unit}/s`
                    // It doesn't change its size with every figure.
                    font.pixelSize: tile.figureFont.pixelSize
                        * Math.min(1, (tile.width - 64) / TextWidth.of("1088.8MB/s", tile.figureFont))
                    font.weight: 800
                    maximumLineCount: 1
                }
            }
        }
    }

    NextStop { next: refresh }

    RowLayout {
        spacing: Theme.gap

        AppIcon {
            name: "pie_chart"
            color: Theme.primary
        }

        AppText {
            Layout.fillWidth: true
            text: qsTrId("trafficDetails")
            font: Theme.rowTitle
        }

        SubscriptionRefreshButton {
            id: refresh

            Layout.topMargin: -4
            Layout.bottomMargin: -4
            Layout.rightMargin: -6
            plan: root.plan
        }
    }

    DashboardTile {
        objectName: "tarsil-mobile-traffic-details"
        implicitHeight: amounts.implicitHeight + 20
        radius: 12

        TrafficAmounts {
            id: amounts

            x: 12
            y: 10
            width: parent.width - 24
            amounts: root.plan.signedIn ? root.plan.amounts : ["--", "--", "--"]
            size: 16
        }
    }

    ProgressLine {
        Layout.fillWidth: true
        visible: root.plan.hasTraffic
        implicitHeight: 7
        color: Qt.alpha(Theme.outlineVariant, 0.5)
        value: root.plan.usage
        Accessible.name: qsTrId("usedTrafficLabel")
    }

    RowLayout {
        spacing: 10

        Rate {
            objectName: "tarsil-mobile-download"
            label: qsTrId("download")
            icon: "arrow_downward"
            accent: Theme.dark ? Theme.primaryContainer : Theme.primary
            rate: root.controllers.dashboard.download
        }

        Rate {
            objectName: "tarsil-mobile-upload"
            label: qsTrId("upload")
            icon: "arrow_upward"
            accent: "#8a4dff"
            rate: root.controllers.dashboard.upload
        }
    }

    SubscriptionActionRow {
        objectName: "tarsil-mobile-traffic-plan-actions"
        plan: root.controllers.accountCentre.commerce.planActions
    }
}
