pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Commerce
import Tarsil.Widgets

// What can still be chosen: coupon, wallet, payment method.
ColumnLayout {
    id: root

    required property AppCheckoutController checkout

    spacing: 14

    CheckoutBox {
        AppTextField {
            id: coupon

            objectName: "app-checkout-coupon"
            Layout.fillWidth: true
            enabled: root.checkout.free
            label: qsTrId("appCheckoutCouponOptional")
            maximumLength: 128
            inputMethodHints: codeHints
            text: root.checkout.coupon
            onTextEdited: root.checkout.coupon = text
            onAccepted: root.checkout.applyCoupon()
        }

        WrapRow {
            Layout.fillWidth: true

            TonalButton {
                objectName: "app-checkout-apply-coupon"
                enabled: root.checkout.free
                text: qsTrId("appCheckoutApplyCoupon")
                onClicked: root.checkout.applyCoupon()
            }

            TextButton {
                objectName: "app-checkout-remove-coupon"
                visible: root.checkout.coupon !== "" || root.checkout.appliedCoupon !== ""
                enabled: root.checkout.free
                text: qsTrId("remove")
                onClicked: {
                    coupon.forceActiveFocus()
                    root.checkout.removeCoupon()
                }
            }

            AppText {
                objectName: "app-checkout-applied"
                height: Theme.buttonHeight
                visible: root.checkout.appliedCoupon !== "" && !root.checkout.couponOpen
                text: qsTrId("appCheckoutAppliedCoupon").arg(root.checkout.appliedCoupon)
                font: Theme.textFont(13, 600)
                color: Theme.legible(Theme.good)
                verticalAlignment: Text.AlignVCenter
            }
        }

        AppText {
            Layout.fillWidth: true
            visible: root.checkout.couponOpen
            text: qsTrId("appCheckoutCouponNeedsApply")
            font: Theme.description
            color: Theme.onSurfaceVariant
        }
    }

    CheckoutBox {
        objectName: "app-checkout-wallet"

        RowLayout {
            spacing: 12

            ColumnLayout {
                spacing: 2

                AppText {
                    Layout.fillWidth: true
                    text: qsTrId("appCheckoutUseBalance")
                    font: Theme.textFont(15, 600)
                }

                AppText {
                    Layout.fillWidth: true
                    visible: text !== ""
                    text: root.checkout.availableBalance
                    font: Theme.description
                    color: Theme.onSurfaceVariant
                }
            }

            AppSwitch {
                objectName: "app-checkout-use-balance"
                enabled: root.checkout.free
                value: root.checkout.useBalance
                text: qsTrId("appCheckoutUseBalance")
                onToggled: value => root.checkout.useBalance = value
            }
        }
    }

    ProgressLine {
        Layout.fillWidth: true
        visible: root.checkout.loading && root.checkout.breakdown.length === 0
    }

    CheckoutBreakdown {
        // What the choice comes to is heard as it changes.
        readonly property string sums: Array.from(checkout.breakdown).filter(row => row.strong)
            .map(row => `${row.label} ${row.value}`).join(", ")

        checkout: root.checkout
        onSumsChanged: if (sums) Speech.say(sums)
    }

    CheckoutBox {
        visible: root.checkout.methods.length > 0

        AppText {
            Layout.fillWidth: true
            text: qsTrId("selectPaymentMethod")
            font: Theme.textFont(15, 700)
        }

        CheckoutMethods {
            Layout.fillWidth: true
            enabled: root.checkout.free
            options: root.checkout.methods
            value: root.checkout.method
            onChosen: value => root.checkout.method = value
        }
    }

    NewsText {
        Layout.fillWidth: true
        visible: !root.checkout.payable
        text: qsTrId("noPaymentMethods")
        color: Theme.error
    }
}
