import QtQuick
import QtQuick.Layouts
import Tarsil.Commerce
import Tarsil.Widgets

// What will be ordered. Nothing is charged before this is confirmed.
ColumnLayout {
    id: root

    required property AppCheckoutController checkout
    readonly property var next: checkout.action

    spacing: 14
    // What it comes with, such as the end of the plan in use, and then the button that the keyboard is on.
    Component.onCompleted: if (checkout.hint) Speech.say(checkout.hint + "\n" + next.text)

    TextButton {
        objectName: "app-checkout-edit"
        Layout.topMargin: -10
        Layout.bottomMargin: -6
        visible: !root.checkout.ordered
        enabled: root.checkout.free
        flush: true
        text: qsTrId("edit")
        icon.name: "edit"
        onClicked: root.checkout.goBack()
    }

    ProgressLine {
        Layout.fillWidth: true
        visible: root.checkout.loading && !sums.visible
    }

    CheckoutBreakdown {
        id: sums

        checkout: root.checkout
    }

    FactRow {
        Layout.leftMargin: sums.margin
        Layout.rightMargin: sums.margin
        visible: value !== ""
        toRight: true
        label: qsTrId("paymentMethod")
        value: root.checkout.methodName
    }

    RowLayout {
        Layout.leftMargin: sums.margin
        Layout.rightMargin: sums.margin
        visible: root.checkout.hint !== ""
        spacing: 10

        AppIcon {
            Layout.alignment: Qt.AlignTop
            name: "info"
            size: 18
        }

        AppText {
            objectName: "app-checkout-hint"
            Layout.fillWidth: true
            text: root.checkout.hint
            font: Theme.bodySmall
            color: Theme.onSurfaceVariant
            lineHeight: Theme.lineHeight
        }
    }
}
