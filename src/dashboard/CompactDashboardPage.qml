import QtQuick
import QtQuick.Layouts
import Tarsil.Announcements
import Tarsil.Dashboard
import Tarsil.Widgets

// The dashboard of a narrow window.
ScrollArea {
    id: root

    required property DashboardControllers controllers
    readonly property DashboardController dashboard: controllers.dashboard

    objectName: "tarsil-mobile-dashboard-scroll"
    clip: true
    contentHeight: column.implicitHeight + 28

    ColumnLayout {
        id: column

        x: 14
        y: 10
        width: root.width - 28
        spacing: Theme.rowGap

        BrandHeader {
            Layout.fillWidth: true
            controllers: root.controllers
        }

        PlanSummaryCard {
            plan: root.controllers.plan
            account: root.controllers.accountCentre.header
            onPlansWanted: root.controllers.accountCentre.commerce.planActions.openPlans()
        }

        MarqueeBar {
            Layout.fillWidth: true
            compact: true
            messages: root.controllers.accountCentre.announcements.messages
            next: power
        }

        PowerButton {
            id: power

            Layout.alignment: Qt.AlignHCenter
            Layout.topMargin: 30
            Layout.bottomMargin: 17
            size: 154
            dashboard: root.dashboard
            focus: true
        }

        ConnectionState {
            Layout.fillWidth: true
            Layout.bottomMargin: 4
            dashboard: root.dashboard
            dotted: true
        }

        CurrentNodeCard {
            objectName: "tarsil-mobile-node-entry"
            Layout.fillWidth: true
            dashboard: root.dashboard
        }

        OutboundModeSwitch {
            Layout.fillWidth: true
            segmentHeight: 43
            stacks: true
            modes: root.controllers.modes
            globalName: "tarsil-mobile-global-mode"
        }

        NodeLatencyCard { dashboard: root.dashboard }

        CompactTrafficCard { controllers: root.controllers }
    }
}
