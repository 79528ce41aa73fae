import QtQuick
import QtQuick.Layouts
import Tarsil.Commerce
import Tarsil.Widgets

// A purchase, from the coupon to the paid order.
StageDialog {
    id: root

    required property AppCheckoutController checkout
    readonly property var next: checkout.action
    readonly property string paid: stage !== "success" ? ""
        : checkout.gratis ? qsTrId("freeOrder") : qsTrId("paymentSuccessful")

    objectName: "desktop-app-checkout-dialog"
    closeName: "app-checkout-close"
    scrollName: "app-checkout-" + stage + "-scroll"
    title: stage === "review" ? qsTrId("appCheckoutReviewTitle") : qsTrId("appCheckoutTitle")
    stage: checkout.stage
    maximumWidth: 560
    onPaidChanged: if (paid && !step.activeFocus) Speech.say(paid)
    // Escape goes back first.
    onLeft: byKey => {
        if (byKey) checkout.goBack()
        else answer(stage === "success")
    }

    Connections {
        target: root.checkout

        function onCloseWanted(paid: bool) {
            root.answer(paid)
        }
    }

    lead: IconButton {
        objectName: "app-checkout-back"
        icon.name: "arrow_back"
        text: qsTrId("返回")
        onClicked: root.checkout.goBack()
    }

    // Whoever has asked whether he paid hears it also when he hasn't.
    News {
        text: step.asked && !step.busy && root.stage === "payment" && !root.checkout.error
            ? qsTrId("waitingForPayment") : ""
    }

    FailureNotice {
        objectName: "app-checkout-feedback"
        text: root.checkout.error || root.checkout.notice
        icon: root.checkout.error ? "error" : "info"
        accent: root.checkout.error ? Theme.error : Theme.primary
    }

    ColumnLayout {
        id: plan

        visible: root.checkout.current && root.stage !== "success"
        spacing: 2

        AppText {
            Layout.fillWidth: true
            text: root.checkout.planName
            font: Theme.textFont(20, 800)
        }

        AppText {
            Layout.fillWidth: true
            text: root.checkout.period
            color: Theme.onSurfaceVariant
        }
    }

    Loader {
        id: content

        readonly property string stage: root.stage

        function showStage() {
            const name = ({ edit: "Edit", review: "Review", payment: "Payment", success: "Success" })[stage]
            setSource("Checkout" + name + ".qml", { checkout: root.checkout })
        }

        Layout.fillWidth: true
        active: root.checkout.current
        visible: active
        Component.onCompleted: showStage()
        onStageChanged: showStage()
        onLoaded: {
            const payment = item as CheckoutPayment
            if (payment) payment.room = Qt.binding(() => root.innerRoom - plan.height - 14)
        }
    }

    foot: GradientButton {
        id: step

        property bool asked

        objectName: root.next.name
        Layout.fillWidth: true
        visible: text !== ""
        enabled: root.next.enabled
        busy: root.next.waits
        locked: busy || root.isNew
        text: root.next.text
        // The keyboard stays here while the purchase goes on: whoever doesn't see it hears that he has paid.
        Accessible.name: root.paid ? `${root.paid}, ${text}` : text
        icon.name: objectName === "app-checkout-status" ? "refresh" : ""
        onClicked: {
            asked = objectName === "app-checkout-status"
            root.checkout.act()
        }
    }
}
