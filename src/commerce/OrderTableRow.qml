pragma ComponentBehavior: Bound

import QtQuick
import Tarsil.Commerce
import Tarsil.Widgets

// An order in a table.
TableRow {
    id: root

    required property var order
    required property OrderCentreController orders

    component Action: OrderButton {
        implicitHeight: 32
        verticalPadding: 4
        horizontalPadding: 8
        order: root.order
        orders: root.orders
    }

    objectName: "order-row-" + order.number

    UnbrokenText {
        text: root.order.number
        full: Theme.textFont(13, 600)
    }

    AppText {
        text: root.order.created
        color: Theme.onSurfaceVariant
    }

    AppText { text: root.order.period }

    UnbrokenText {
        text: root.order.amount
        full: Theme.textFont(14, 900)
        color: Theme.dark ? "#FF8E86" : "#F04438"
    }

    OrderStatusBadge {
        status: root.order.status
        text: root.order.statusText
    }

    Column {
        Action {}
        Action { cancels: true }
    }
}
