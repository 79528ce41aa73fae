pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Store
import Tarsil.Widgets

// An IP service, put together from choices that depend on each other. The total is asked for, then the order. Its parts
// have widths of their own: nested layouts keep what they were before the choices came.
Column {
    id: root

    required property SolvaProxyIpController ip
    readonly property SolvaProxyForm choices: ip.form
    readonly property bool two: width >= 620 * Theme.scale
    // While the store is asked the fields take nothing, but don't flicker.
    readonly property real presence: ip.paused ? Theme.disabledOpacity : 1

    spacing: 14

    Form {
        id: buyer

        fields: [email]
    }

    Failure {
        width: parent.width
        step: "load"
        visible: root.choices.open && root.ip.failed === step
    }

    GridLayout {
        id: offer

        width: parent.width
        visible: list.count > 0
        columns: root.two ? 2 : 1
        columnSpacing: 16
        rowSpacing: 14

        Repeater {
            id: list

            model: root.choices.choices

            DropDown {
                required property string name
                required label

                objectName: name + ":" + (currentIndex < 0 ? "" : value)
                Layout.fillWidth: true
                Layout.preferredWidth: 1
                Layout.alignment: Qt.AlignBaseline
                enabled: root.ip.free
                opacity: root.presence
                onChosen: value => root.choices.choose(name, value)
            }
        }

        AppTextField {
            objectName: "proxy-quantity"
            Layout.fillWidth: true
            Layout.preferredWidth: 1
            Layout.alignment: Qt.AlignBaseline
            visible: label !== ""
            enabled: root.ip.free
            opacity: root.presence
            label: root.choices.amountLabel
            text: root.choices.amount
            error: root.choices.amountError
            maximumLength: 4
            validator: RegularExpressionValidator { regularExpression: /[0-9０-９]*/ }
            inputMethodHints: Qt.ImhDigitsOnly
            onTextChanged: root.choices.amount = text
        }
    }

    StatusView {
        width: parent.width
        height: Math.max(280, implicitHeight)
        visible: !root.choices.open
        // The failure stays in sight while it is tried again.
        busy: root.ip.loading && !root.ip.failed
        icon: root.ip.failed ? "error" : "inventory_2"
        text: busy ? "" : root.ip.error || qsTrId("solvaEmptyCatalog")
        action: busy ? "" : qsTrId("solvaReloadCatalog")
        actionName: "proxy-reload"
        next: offer
        actionIcon: "refresh"
        actionEnabled: root.ip.free
        onTriggered: root.ip.reload()
    }

    Column {
        width: parent.width
        visible: root.choices.open
        spacing: 14

        // What it costs is known only after asking.
        SolvaTile {
            width: parent.width
            spacing: 0

            Item {
                Layout.fillWidth: true
                implicitHeight: hint.y + hint.height

                TonalButton {
                    id: ask

                    objectName: "proxy-quote"
                    width: root.two ? implicitWidth : parent.width
                    height: Math.max(48, implicitContentHeight + 16)
                    enabled: root.ip.free && root.choices.complete || busy
                    busy: root.ip.doing === "quote"
                    text: qsTrId("solvaProxyQuote")
                    icon.name: "sell"
                    onClicked: root.ip.requestQuote()
                }

                Column {
                    id: sum

                    x: root.two ? ask.width + 20 : 0
                    y: root.two ? -2 : ask.height + 12
                    width: parent.width - x
                    visible: root.ip.total !== ""

                    AppText {
                        width: parent.width
                        text: qsTrId("solvaEstimatedAmount")
                        font: Theme.description
                        color: Theme.onSurfaceVariant
                        horizontalAlignment: root.two ? Text.AlignRight : Text.AlignLeft
                    }

                    UnbrokenText {
                        objectName: "proxy-total"
                        width: parent.width
                        text: root.ip.total
                        onTextChanged: text => { if (text) Speech.say(qsTrId("solvaEstimatedAmount") + " " + text) }
                        full: Theme.textFont(26, 900)
                        color: Theme.primary
                        horizontalAlignment: root.two ? Text.AlignRight : Text.AlignLeft
                    }
                }

                Failure {
                    id: failure

                    y: ask.height + 10
                    width: parent.width
                    step: "quote"
                }

                AppText {
                    id: hint

                    y: 10 + (failure.visible ? failure.y + failure.height
                        : Math.max(ask.height, root.two || sum.visible ? sum.y + sum.height : 0))
                    width: parent.width
                    text: qsTrId("solvaProxyQuoteHint")
                    font: Theme.bodySmall
                    color: Theme.onSurfaceVariant
                    lineHeight: Theme.lineHeight
                }
            }
        }

        GridLayout {
            width: parent.width
            columns: root.two ? 2 : 1
            columnSpacing: 16
            rowSpacing: 14

            ColumnLayout {
                Layout.fillWidth: true
                Layout.preferredWidth: 1
                Layout.alignment: Qt.AlignTop
                spacing: 5

                AppTextField {
                    id: email

                    objectName: "proxy-email"
                    Layout.fillWidth: true
                    enabled: root.ip.free
                    opacity: root.presence
                    label: qsTrId("solvaRecipientEmail")
                    text: root.ip.email
                    error: root.ip.emailError
                    maximumLength: 254
                    inputMethodHints: Qt.ImhEmailCharactersOnly
                    onTextChanged: root.ip.email = text
                }

                AppText {
                    Layout.fillWidth: true
                    text: qsTrId("solvaEmailHint")
                    font: Theme.bodySmall
                    color: Theme.onSurfaceVariant
                }
            }

            DropDown {
                objectName: "proxy-method"
                Layout.fillWidth: true
                Layout.preferredWidth: 1
                Layout.alignment: Qt.AlignTop
                enabled: root.ip.free
                opacity: root.presence
                label: qsTrId("paymentMethod")
                options: root.ip.methods
                value: root.ip.method
                onChosen: value => root.ip.method = value
            }
        }

        AppTextField {
            objectName: "proxy-remark"
            width: parent.width
            enabled: root.ip.free
            opacity: root.presence
            label: qsTrId("solvaRemark")
            text: root.ip.remark
            maximumLength: 500
            onTextChanged: root.ip.remark = text
        }

        Failure {
            width: parent.width
            step: "review"
        }

        Item { width: 1; height: 1 }

        FilledButton {
            objectName: "proxy-review"
            width: parent.width
            large: true
            enabled: root.ip.free && root.ip.total !== "" || busy
            busy: root.ip.doing === "review"
            text: qsTrId("solvaReviewOrder")
            onClicked: if (buyer.check()) root.ip.review()
        }

        AppText {
            width: parent.width
            text: root.ip.total ? "" : qsTrId("solvaProxyQuoteFirst")
            font: Theme.bodySmall
            color: Theme.onSurfaceVariant
            horizontalAlignment: Text.AlignHCenter
        }
    }

    // Where it happened, since the page is longer than the window.
    component Failure: FailureNotice {
        required property string step

        objectName: "proxy-error"
        visible: root.ip.failed === step
        text: root.ip.error
    }
}
