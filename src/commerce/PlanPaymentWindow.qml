import QtQuick
import QtQuick.Layouts
import Tarsil.Commerce
import Tarsil.Widgets

// Pays for a plan by a code for the phone. It closes with true once that is done.
AppDialogFrame {
    id: root

    required property PlanPaymentController payment
    readonly property string stage: payment.stage

    objectName: "plan-payment"
    title: qsTrId("inAppPayment")
    subtitle: qsTrId("paymentStaysInApp")
    icon: "qr_code"
    accent: Theme.primary
    maximumWidth: 520
    maximumHeight: 700

    Connections {
        target: root.payment

        function onCloseWanted() {
            root.answer(false)
        }
    }

    component Centred: AppText {
        Layout.fillWidth: true
        horizontalAlignment: Text.AlignHCenter
    }

    NextStop { next: root.stage === "waiting" ? code : status.action ? status : null }

    StatusView {
        id: status

        readonly property var shown: ({
            loading: { title: qsTrId("loadingPaymentMethods") },
            submitting: { title: qsTrId("creatingOrder"), text: qsTrId("pleaseWait") },
            success: { icon: "check_circle", title: qsTrId("paymentSuccessful"), text: qsTrId("paymentSuccessfulHint"),
                       action: qsTrId("done") },
            failure: { icon: "error", title: qsTrId("paymentFailed"), text: root.payment.error,
                       action: qsTrId("retry") }
        })[root.stage] ?? {}

        objectName: "payment-" + root.stage
        Layout.fillWidth: true
        implicitHeight: 300
        visible: root.stage !== "ready" && root.stage !== "waiting"
        busy: !shown.icon
        icon: shown.icon ?? ""
        title: shown.title ?? ""
        text: shown.text ?? ""
        action: shown.action ?? ""
        actionName: "payment-" + (root.stage === "success" ? "done" : "retry")
        next: choice
        onTriggered: {
            if (root.stage === "success") root.answer(true)
            else root.payment.retry()
        }
    }

    ColumnLayout {
        id: choice

        objectName: "payment-ready"
        visible: root.stage === "ready"
        spacing: Theme.rowGap

        FactRow {
            label: root.payment.planName + " · " + root.payment.period
            value: root.payment.price
            strong: true
            toRight: true
        }

        AppText {
            text: qsTrId("selectPaymentMethod")
            font: Theme.rowTitle
        }

        ChoiceRows {
            options: root.payment.methods
            value: root.payment.method
            onChosen: value => root.payment.method = value
        }

        FilledButton {
            objectName: "create-payment-qr"
            Layout.fillWidth: true
            large: true
            text: root.payment.action
            onClicked: root.payment.submit()
        }

        Centred {
            text: qsTrId("paymentSecurityHint")
            font: Theme.bodySmall
            color: Theme.onSurfaceVariant
        }
    }

    ColumnLayout {
        id: code

        objectName: "payment-qr"
        visible: root.stage === "waiting"
        spacing: Theme.rowGap

        Centred {
            text: qsTrId("scanToPay")
            font: Theme.textFont(20, 800)
        }

        Centred {
            text: qsTrId("scanWithPaymentApp")
            color: Theme.onSurfaceVariant
        }

        PaymentCode {
            objectName: "payment-qr-code"
            Layout.alignment: Qt.AlignHCenter
            limit: 258
            text: root.payment.qrText
        }

        Centred {
            text: qsTrId("labelledValue").arg(qsTrId("orderNumber")).arg(root.payment.orderNumber)
            font: Theme.description
            color: Theme.onSurfaceVariant
            maximumLineCount: 2
        }

        PaymentWait {}

        TonalButton {
            objectName: "payment-status"
            Layout.alignment: Qt.AlignHCenter
            text: qsTrId("iHavePaid")
            icon.name: "refresh"
            busy: root.payment.checking
            onClicked: root.payment.refreshStatus()
        }
    }
}
