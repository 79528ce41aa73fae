import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// Asks how much commission is paid out, and to whom.
AppDialogFrame {
    id: root

    required property string available
    required property TextCheck check
    // What was filled in before, and could not be sent.
    required property var unsent
    readonly property var methods: [
        qsTrId("withdrawalMethodAlipay"),
        qsTrId("withdrawalMethodWechat"),
        qsTrId("withdrawalMethodUsdt"),
        qsTrId("withdrawalMethodBank")
    ]

    function submit() {
        if (form.check()) answer({ method: method.value, amount: amount.text, account: account.text })
    }

    objectName: "withdrawal-dialog"
    maximumWidth: 488
    icon: "payments"
    title: qsTrId("withdrawalRequestTitle")
    subtitle: qsTrId("withdrawalTicketDescription")
    spoken: subtitle
    spacing: 14
    onAboutToShow: method.focus = true
    onAccepted: submit()

    readonly property Form form: Form {
        id: form

        fields: [method, amount, account]
    }

    DropDown {
        id: method

        objectName: "withdrawal-method-field"
        Layout.fillWidth: true
        label: qsTrId("withdrawalMethod")
        value: root.unsent.method ?? ""
        options: root.methods.map(name => ({ value: name, text: name }))
        error: value === "" ? qsTrId("selectWithdrawalMethod") : ""
        onChosen: chosen => value = chosen
    }

    AppTextField {
        id: amount

        objectName: "withdrawal-amount-field"
        Layout.fillWidth: true
        label: qsTrId("withdrawalAmount")
        text: root.unsent.amount ?? ""
        prefix: qsTrId("¥")
        suffix: "/ " + qsTrId("¥") + root.available
        maximumLength: 32
        inputMethodHints: Qt.ImhFormattedNumbersOnly
        validator: RegularExpressionValidator { regularExpression: /[0-9.,\s\xa0０-９．，。]*/ }
        error: root.check?.errorOf(text) ?? ""
    }

    AppTextField {
        id: account

        objectName: "withdrawal-account-field"
        Layout.fillWidth: true
        label: qsTrId("withdrawalAccount")
        text: root.unsent.account ?? ""
        placeholderText: qsTrId("enterWithdrawalAccount")
        icon: "person"
        inputMethodHints: codeHints
        error: text.trim() === "" ? qsTrId("enterWithdrawalAccount") : ""
    }

    actions: [
        TextButton {
            objectName: "withdrawal-cancel-button"
            text: qsTrId("cancel")
            onClicked: root.close()
        },
        FilledButton {
            objectName: "submit-withdrawal-ticket-button"
            text: qsTrId("submitWithdrawalTicket")
            icon.name: "send"
            onClicked: root.submit()
        }
    ]
}
