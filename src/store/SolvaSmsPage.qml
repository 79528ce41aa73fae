import QtQuick
import QtQuick.Layouts
import Tarsil.Store
import Tarsil.Widgets

// The partner's numbers, each of which receives one verification code.
SolvaServicePanel {
    id: root

    readonly property SolvaSmsController sms: service as SolvaSmsController
    readonly property bool signedIn: sms.view !== "loading" && sms.view !== "login"

    title: qsTrId("solvaTypeSms")
    hint: qsTrId("solvaSmsReserveHint")

    buttons: TextButton {
        objectName: "solva-sms-orders"
        visible: root.signedIn
        enabled: root.sms.free
        text: root.sms.ordersView ? qsTrId("solvaSmsApplication") : qsTrId("solvaSmsOrders")
        icon.name: "receipt_long"
        onClicked: root.sms.ordersView = !root.sms.ordersView
    }

    FailureNotice {
        objectName: "solva-sms-failure"
        width: parent.width
        text: root.sms.failure
    }

    Notice {
        objectName: "solva-sms-notice"
        width: parent.width
        visible: text !== ""
        text: root.sms.notice
    }

    GridLayout {
        id: line

        width: parent.width
        visible: root.signedIn
        columns: customer.implicitWidth + change.implicitWidth + 40 <= width ? 3 : 2
        columnSpacing: 8
        rowSpacing: 0

        AppIcon { name: "account_circle" }

        AppText {
            id: customer

            Layout.fillWidth: true
            text: root.sms.login.email
            font: Theme.textFont(14, 600)
            maximumLineCount: 1
        }

        TextButton {
            id: change

            objectName: "solva-change-customer"
            Layout.columnSpan: line.columns === 3 ? 1 : 2
            flush: true
            enabled: root.sms.free
            text: qsTrId("solvaChangeCustomer")
            onClicked: {
                part.forceActiveFocus()  // this button goes, and the keyboard goes on there
                root.sms.login.signOut()
            }
        }
    }

    Item {
        width: parent.width
        height: ring.height + 80
        visible: root.sms.view === "loading"

        ProgressRing {
            id: ring

            anchors.centerIn: parent
        }
    }

    Loader {
        id: part

        readonly property string view: root.sms.view
        readonly property bool filled: view === "choice" ? root.sms.applications.length > 0
            : view !== "orders" || !root.sms.orders.loading
        readonly property bool usable: root.sms.free && filled

        function show() {
            const name = ({ login: "SolvaCustomerLoginForm", choice: "SolvaSmsChoice", purchase: "SolvaSmsPurchase",
                            orders: "SolvaSmsOrderList" })[view]
            if (name) setSource(name + ".qml", { sms: root.sms })
        }

        // Once all has settled: as the view changes, `usable` may still speak of the former one.
        function begin() {
            if (usable) root.goOn(part)
        }

        width: parent.width
        visible: status === Loader.Ready
        Component.onCompleted: show()
        onViewChanged: {
            show()
            Qt.callLater(begin) // qmllint disable
        }
        onUsableChanged: Qt.callLater(begin) // qmllint disable
    }
}
