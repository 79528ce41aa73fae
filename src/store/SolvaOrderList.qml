pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Store
import Tarsil.Widgets

// What the account has ordered on this computer. Services with a list of their own come first.
ColumnLayout {
    id: root

    required property SolvaStoreHomeController home
    // Where the keyboard goes on once a service has taken the place of the list.
    required property Item next
    readonly property var types: home.types

    spacing: 12

    AppText {
        Layout.fillWidth: true
        text: qsTrId("solvaOrdersHint")
        color: Theme.onSurfaceVariant
    }

    Heading {
        visible: !root.home.ordersType
        text: qsTrId("solvaBusinessOrders")
    }

    GridLayout {
        visible: !root.home.ordersType
        columns: root.width >= 680 ? 2 : 1
        columnSpacing: 12
        rowSpacing: 12

        NextStop { next: root.next }

        Repeater {
            model: root.types.filter(type => type.hasOrders)

            SolvaServiceEntry {
                required property var modelData

                objectName: "solva-resource-orders-" + modelData.value
                text: qsTrId(modelData.label)
                icon.name: modelData.icon
                onClicked: root.home.openResourceOrders(modelData.value)
            }
        }
    }

    Heading {
        visible: !root.home.ordersType
        Layout.topMargin: 10
        text: qsTrId("solvaAccountOrders")
    }

    Repeater {
        model: root.home.orders

        SolvaOrderCard {
            free: root.home.free
            onResumed: root.home.resume(name)
        }
    }

    StatusView {
        Layout.fillWidth: true
        visible: root.home.orderCount === 0
        icon: root.home.ordersFailed ? "error" : "inventory_2"
        text: {
            if (root.home.ordersFailed) return qsTrId("solvaLoadOrdersFailed")
            return root.home.ordersType ? qsTrId("solvaNoOrders") : qsTrId("noOrders")  // services have lists of their own
        }
        action: root.home.ordersFailed ? qsTrId("retry") : ""
        actionName: "solva-retry-orders"
        news: visible ? qsTrId("solvaAccountOrders") + "\n" + text : ""  // other goods stand above
        next: root
        onTriggered: root.home.refresh()
    }

    component Heading: AppText {
        Layout.fillWidth: true
        font: Theme.textFont(16, 800)
        Accessible.role: Accessible.Heading
    }
}
