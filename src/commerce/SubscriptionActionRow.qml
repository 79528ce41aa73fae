pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Commerce
import Tarsil.Widgets

// What can be done about the plan. It has no height while there is nothing to do.
GridLayout {
    id: root

    required property SubscriptionActions plan
    // By which its buttons are told from those of another row.
    property string place: "traffic"
    readonly property var actions: plan.actions
    readonly property int count: actions.length

    signal chosen

    component Action: TextButton {
        required property string kind

        objectName: `${root.place}-${kind}-plan`
        visible: root.actions.includes(kind)
        enabled: root.plan.running === "" || busy
        busy: root.plan.running === kind
        Layout.fillWidth: true
        Layout.preferredWidth: 1
        Layout.fillHeight: true
        implicitHeight: Math.max(52, implicitContentHeight + 2 * verticalPadding)
        horizontalPadding: 6
        onClicked: {
            root.plan.run(kind)
            root.chosen()
        }
    }

    objectName: "subscription-plan-actions"
    visible: count > 0
    columns: Math.max(1, Math.min(count, Math.floor((width + 10) / (148 * Theme.scale + 10))))
    columnSpacing: 10
    rowSpacing: 10

    Action {
        kind: "renew"
        text: qsTrId("renewPlanAction")
        icon.name: "event_repeat"
        ink: Theme.dark ? Theme.onPrimaryContainer : Theme.onPrimary
        fill: Theme.dark ? Theme.primaryContainer : Theme.primary
    }

    Action {
        kind: "upgrade"
        text: qsTrId("upgradePlanAction")
        icon.name: "upgrade"
        fill: Theme.secondaryContainer
    }

    Action {
        kind: "reset"
        text: qsTrId("resetTrafficAction")
        icon.name: "restart_alt"
        outline: Theme.line
    }
}
