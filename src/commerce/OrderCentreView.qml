pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Account
import Tarsil.Commerce
import Tarsil.Widgets

// What was ordered, and whether it is paid.
ScrollPage {
    id: root

    required property CommerceControllers controllers
    readonly property OrderCentreController orders: controllers.orders
    readonly property OfflineModePanelController mode: controllers.account.offline

    objectName: "tarsil-orders-scroll"
    refreshable: !mode.offline
    onRefresh: orders.refresh()

    head: PageHeader {
        title: qsTrId("myOrders")
        subtitle: qsTrId("orderCenterSubtitle")
        icon: "receipt_long"
        badged: true
    }

    OfflineFeatureCard {
        visible: root.mode.offline
        mode: root.mode
    }

    ListPanel {
        objectName: "orders-panel"
        visible: !root.mode.offline
        title: qsTrId("myOrders")
        count: root.orders.count ? qsTrId("totalOrders").arg(root.orders.count) : ""
        loading: root.orders.loading
        failed: root.orders.failed
        empty: root.orders.count === 0
        failure: qsTrId("orderListFailed")
        nothing: qsTrId("noOrders")
        nothingIcon: "receipt_long"
        refreshName: "refresh-orders"
        onRefresh: root.orders.refresh()

        DataTable {
            Layout.fillWidth: true
            leastWidth: 920
            columns: [
                { title: qsTrId("orderNumber"), share: 22 },
                { title: qsTrId("createdAt"), share: 18 },
                { title: qsTrId("orderPeriod"), share: 12 },
                { title: qsTrId("orderAmount"), share: 12, toRight: true },
                { title: qsTrId("status"), share: 16 },
                { title: qsTrId("actions"), share: 20 }
            ]
            model: root.orders.orders
            row: OrderTableRow { orders: root.orders }
            card: OrderCard { orders: root.orders }
        }

        Pager {
            visible: count > 1
            current: root.orders.page
            count: root.orders.pageCount
            onChosen: page => root.orders.page = page
        }
    }
}
