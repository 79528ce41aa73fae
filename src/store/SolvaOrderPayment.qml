import QtQuick
import QtQuick.Layouts
import Tarsil.Store
import Tarsil.Widgets

// Where the order stands, how it is paid, and what it is. Side by side the sum with its code is at the right.
Item {
    id: root

    required property var order  // state, rows, and perhaps title, name and number
    required property var payment  // label, amount, code, note
    // The user has asked where it stands, and hears it also if that is where it stood.
    property bool asked: false
    // Before that he hears all of what he is about to buy.
    property bool sent: true
    readonly property bool two: width >= 640
    readonly property color accent: Theme[order.state.tone]
    readonly property real head: state.height + (number.visible ? number.height + 4 : 0)

    implicitHeight: Math.max(facts.y + facts.implicitHeight, two ? pay.height : 0)

    News {
        readonly property var rows: root.sent ? [] : Array.from(root.order.rows, row => `${row.label} ${row.value}`)

        text: root.asked ? ""
            : [root.order.state.text, ...rows, `${root.payment.label} ${root.payment.amount}`].join("\n")
    }

    RowLayout {
        id: state

        width: root.two ? facts.width : root.width
        spacing: 10

        AppIcon {
            Layout.alignment: Qt.AlignTop
            name: root.order.state.icon
            size: 30
            color: root.accent
        }

        AppText {
            objectName: "solva-order-status"
            Layout.fillWidth: true
            text: root.order.state.text
            // Some are a whole sentence.
            font: Theme.textFont(text.length > 40 ? 16 : 22, 800)
        }
    }

    SolvaTile {
        id: pay

        x: root.two ? root.width - width : 0
        y: root.two ? 0 : root.head + 14
        width: root.two ? 248 * Math.max(1, Math.min(1.12, Theme.scale)) : root.width
        margin: 13
        spacing: 2

        Centred {
            text: root.payment.label
            font: Theme.description
            color: Theme.onSurfaceVariant
        }

        UnbrokenText {
            objectName: "solva-amount"
            Layout.fillWidth: true
            text: root.payment.amount
            full: Theme.textFont(26, 900)
            color: Theme.primary
            horizontalAlignment: Text.AlignHCenter
        }

        Centred {
            visible: code.visible
            text: qsTrId("scanWithPaymentApp")
            font: Theme.textFont(13, 500)
        }

        PaymentCode {
            id: code

            objectName: "solva-payment-qr"
            Layout.alignment: Qt.AlignHCenter
            Layout.topMargin: 10
            Layout.maximumWidth: 220
            visible: text !== ""
            text: root.payment.code
            limit: 220
        }

        CopyButton {
            objectName: "solva-copy-payment"
            Layout.topMargin: 10
            Layout.fillWidth: true
            visible: code.visible
            horizontalPadding: 4
            content: root.payment.code
            text: qsTrId("solvaCopyPayment")
            said: qsTrId("solvaPaymentCopied")
        }

        // In the code's place, so that little moves.
        Item {
            Layout.fillWidth: true
            implicitHeight: Math.max(root.two ? 270 : 0, mark.height + 20)
            visible: !code.visible

            Column {
                id: mark

                anchors.centerIn: parent
                width: parent.width
                spacing: 10

                AppIcon {
                    anchors.horizontalCenter: parent.horizontalCenter
                    name: root.order.state.icon
                    size: root.two ? 88 : 56
                    color: root.accent
                }

                Centred {
                    width: parent.width
                    visible: text !== ""
                    text: root.payment.note
                    font: Theme.textFont(14, 600)
                    lineHeight: Theme.lineHeight
                }
            }
        }
    }

    SelectableText {
        id: number

        objectName: "solva-order-number"
        y: state.height + 4
        width: state.width
        visible: text !== ""
        text: root.order.number ?? ""
        font: Theme.description
        color: Theme.onSurfaceVariant
        wrapMode: TextEdit.WrapAnywhere
    }

    SolvaOrderFacts {
        id: facts

        y: (root.two ? root.head : pay.y + pay.height) + 18
        width: root.two ? root.width - pay.width - 24 : root.width
        order: root.order
    }

    component Centred: AppText {
        Layout.fillWidth: true
        horizontalAlignment: Text.AlignHCenter
    }
}
