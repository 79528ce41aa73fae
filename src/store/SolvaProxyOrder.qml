import QtQuick
import QtQuick.Layouts
import Tarsil.Store
import Tarsil.Widgets

// An order for an IP service, from the last look at it to its delivery.
ColumnLayout {
    id: root

    required property SolvaProxyIpController ip
    readonly property bool beside: width >= 620 * Theme.scale

    spacing: 14

    FailureNotice {
        objectName: "proxy-error"
        text: root.ip.error
    }

    SolvaOrderPayment {
        Layout.fillWidth: true
        order: root.ip.order
        payment: root.ip.payment
        asked: root.ip.doing === "status"
        sent: root.ip.sent
    }

    // What pays for the order goes once that is done.
    NextStop { next: status }

    GridLayout {
        Layout.topMargin: 6
        columns: root.beside ? 2 : 1
        columnSpacing: 16
        rowSpacing: 10

        FilledButton {
            objectName: "solva-retry-save"
            Layout.fillWidth: true
            Layout.columnSpan: root.beside ? 2 : 1
            large: true
            visible: root.ip.unsaved
            enabled: root.ip.doing === "" || busy
            busy: root.ip.doing === "save"
            text: qsTrId("solvaRetrySave")
            onClicked: root.ip.save()
        }

        TonalButton {
            id: status

            objectName: "proxy-status"
            Layout.fillWidth: true
            Layout.preferredWidth: 1
            large: true
            visible: root.ip.sent
            enabled: root.ip.free && !root.ip.unsaved || busy
            busy: root.ip.doing === "status"
            text: qsTrId("solvaProxyRefresh")
            icon.name: "refresh"
            onClicked: root.ip.refreshStatus()
        }

        FilledButton {
            objectName: "proxy-confirm"
            Layout.fillWidth: true
            Layout.preferredWidth: 1
            large: true
            visible: root.ip.payable
            enabled: root.ip.free && root.ip.confirmable || busy
            busy: root.ip.doing === "confirm"
            text: root.ip.sent ? qsTrId("solvaProxyContinue") : qsTrId("solvaConfirmPayment")
            onClicked: root.ip.confirm()
        }
    }
}
