import QtQuick
import QtQuick.Layouts
import Tarsil.Commerce
import Tarsil.Dashboard
import Tarsil.Widgets

// How fast the connection is, what is left of the plan, and what can be done about it.
Rectangle {
    id: root

    required property DashboardControllers controllers
    required property int columns
    readonly property DashboardController dashboard: controllers.dashboard
    readonly property real grown: Math.max(1, Theme.scale)
    readonly property real tileHeight: 132 * grown
    readonly property int rows: 4 / columns
    // Has room for the plan's actions, so the card doesn't grow when they appear.
    readonly property real leastHeight: rows * tileHeight + (rows - 1) * 10 + 156 * grown + 36
    // A layout that is hidden keeps the height that it had.
    readonly property real actionsHeight: actions.count > 0 ? actions.implicitHeight : 0
    // The parts stand equally far from each other and from the edges.
    readonly property real filled: head.implicitHeight + actionsHeight + 1 + tiles.implicitHeight
    readonly property int gaps: actions.count > 0 ? 5 : 4
    readonly property real gap: Math.max(18, (leastHeight - filled) / gaps)

    implicitHeight: filled + gaps * gap
    radius: Theme.panelRadius
    color: Qt.alpha(Theme.panel, 0.94)
    border.width: 1
    border.color: Theme.line

    SoftShadow {
        anchors.fill: parent
        z: -1
        radius: Theme.panelRadius
        opacity: Theme.panelShadowOpacity
    }

    ColumnLayout {
        x: 18
        y: root.gap
        width: parent.width - 36
        spacing: root.gap

        NextStop { next: latencyTest }

        RowLayout {
            id: head

            spacing: 12

            SettingsIconBadge {
                icon: "wifi"
                accent: Theme.good
            }

            UnbrokenText {
                Layout.fillWidth: true
                text: qsTrId("connectionStatus")
                full: Theme.panelTitle
            }

            LatencyTestButton {
                id: latencyTest

                dashboard: root.dashboard
            }

            StatusChip { started: root.dashboard.started }
        }

        SubscriptionActionRow {
            id: actions

            objectName: "tarsil-desktop-traffic-plan-actions"
            plan: root.controllers.accountCentre.commerce.planActions
        }

        Divider {}

        GridLayout {
            id: tiles

            columns: root.columns
            columnSpacing: 10
            rowSpacing: 10

            LatencyTile {
                Layout.preferredHeight: root.tileHeight
                dashboard: root.dashboard
            }

            TrafficDetailsTile {
                Layout.preferredHeight: root.tileHeight
                plan: root.controllers.plan
            }

            RateTile {
                objectName: "tarsil-desktop-download"
                Layout.preferredHeight: root.tileHeight
                icon: "arrow_downward"
                accent: Theme.primary
                label: qsTrId("download")
                rate: root.dashboard.download
            }

            RateTile {
                objectName: "tarsil-desktop-upload"
                Layout.preferredHeight: root.tileHeight
                icon: "arrow_upward"
                accent: "#8a4dff"
                label: qsTrId("upload")
                rate: root.dashboard.upload
            }
        }
    }
}
