pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Store
import Tarsil.Widgets

// The IP services that the account ordered on this computer.
ColumnLayout {
    id: root

    required property SolvaProxyIpController ip

    spacing: 12

    Repeater {
        model: root.ip.orders

        SolvaOrderCard {
            free: root.ip.free
            onResumed: root.ip.openOrder(name)
        }
    }

    StatusView {
        Layout.fillWidth: true
        visible: root.ip.orderCount === 0
        icon: root.ip.failed ? "error" : "inventory_2"
        text: root.ip.failed ? root.ip.error : qsTrId("solvaNoOrders")
        action: root.ip.failed ? qsTrId("retry") : ""
        actionName: "proxy-retry-orders"
        next: root
        onTriggered: root.ip.showOrders()
    }
}
