import QtQuick
import QtQuick.Layouts
import Tarsil.Commerce
import Tarsil.Widgets

// The code to pay with, and the sum that it asks for.
ColumnLayout {
    id: root

    required property AppCheckoutController checkout
    // Smaller in a low window, so that the sum stays in sight.
    property int room: 600

    spacing: 14

    ColumnLayout {
        id: above

        spacing: 3

        Centred {
            text: qsTrId("scanToPay")
            font: Theme.textFont(20, 800)
        }

        Centred {
            text: qsTrId("scanWithPaymentApp")
            color: Theme.onSurfaceVariant
        }

        Centred {
            visible: text !== ""
            text: root.checkout.methodName
            font: Theme.textFont(14, 700)
        }
    }

    PaymentCode {
        objectName: "app-checkout-qr"
        Layout.alignment: Qt.AlignHCenter
        Layout.maximumWidth: root.width
        limit: Math.min(270, root.width, root.room - above.height - below.height - sums.height - 4 * root.spacing)
        text: root.checkout.payload
        app: root.checkout.methodName
    }

    ColumnLayout {
        id: below

        spacing: 3

        PaymentWait { visible: !root.checkout.error }

        Centred {
            objectName: "app-checkout-order"
            text: qsTrId("labelledValue").arg(qsTrId("orderNumber")).arg(root.checkout.orderNumber)
            font: Theme.description
            color: Theme.onSurfaceVariant
        }
    }

    CheckoutBreakdown {
        id: sums

        checkout: root.checkout
    }

    component Centred: AppText {
        Layout.fillWidth: true
        horizontalAlignment: Text.AlignHCenter
    }
}
