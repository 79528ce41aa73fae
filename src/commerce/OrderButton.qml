import QtQuick
import Tarsil.Commerce
import Tarsil.Widgets

// What can be done with one order of the list.
TextButton {
    required property var order
    required property OrderCentreController orders
    // It gives the order up, instead of telling more of it.
    property bool cancels: false

    objectName: (cancels ? "order-cancel-" : "order-detail-") + order.number
    // Once the order is given up, it keeps the keyboard until one leaves it.
    enabled: !cancels || order.status === 0 || KeyboardUse.current && activeFocus
    busy: (cancels ? orders.cancelling : orders.opening) === order.number
    text: qsTrId(cancels ? "cancelOrder" : "viewOrderDetails")
    Accessible.name: `${text} ${order.number}`
    Accessible.description: `${order.amount}, ${order.statusText}`
    icon.name: cancels ? "close" : "visibility"
    ink: cancels ? Theme.onSurfaceVariant : Theme.primary
    onClicked: cancels ? orders.cancelPendingOrder(order.number) : orders.openDetail(order.number)
}
