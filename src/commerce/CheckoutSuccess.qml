import QtQuick
import QtQuick.Layouts
import Tarsil.Commerce
import Tarsil.Widgets

// The order is paid.
ColumnLayout {
    id: root

    required property AppCheckoutController checkout

    spacing: 6

    AppIcon {
        Layout.topMargin: 8
        Layout.alignment: Qt.AlignHCenter
        name: "check_circle"
        size: 64
        color: Theme.good
    }

    Centred {
        objectName: "app-checkout-success"
        text: root.checkout.gratis ? qsTrId("freeOrder") : qsTrId("paymentSuccessful")
        font: Theme.textFont(22, 800)
    }

    Centred {
        text: qsTrId("paymentSuccessfulHint")
        color: Theme.onSurfaceVariant
    }

    CheckoutBreakdown {
        Layout.topMargin: 10
        checkout: root.checkout
    }

    component Centred: AppText {
        Layout.fillWidth: true
        horizontalAlignment: Text.AlignHCenter
    }
}
