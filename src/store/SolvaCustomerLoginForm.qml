import QtQuick
import QtQuick.Layouts
import Tarsil.Store
import Tarsil.Widgets

// Where a customer of the partner tells who he is: by a code that he gets by e-mail.
ColumnLayout {
    id: root

    required property SolvaSmsController sms
    readonly property SolvaCustomerLogin login: sms.login

    function sendCode() {
        if (address.check()) login.sendCode()
    }
    function verify() {
        if (form.check()) login.verify()
    }

    spacing: 14

    Form {
        id: address

        fields: [email]
    }

    Form {
        id: form

        fields: [email, code]
    }

    Connections {
        target: root.login

        function onCodeRefused() {
            form.check()
        }
    }

    ColumnLayout {
        spacing: 4

        AppText {
            Layout.fillWidth: true
            text: qsTrId("solvaCustomerLoginTitle")
            font: Theme.textFont(16, 800)
            Accessible.role: Accessible.Heading
        }

        AppText {
            Layout.fillWidth: true
            text: qsTrId("solvaCustomerLoginHint")
            color: Theme.onSurfaceVariant
            lineHeight: Theme.lineHeight
        }
    }

    AppTextField {
        id: email

        objectName: "solva-customer-email"
        Layout.fillWidth: true
        label: qsTrId("solvaRecipientEmail")
        text: root.login.email
        error: root.login.emailError
        maximumLength: 254
        inputMethodHints: Qt.ImhEmailCharactersOnly
        onTextChanged: root.login.email = text
        onAccepted: if (!root.login.codeSent) root.sendCode()
    }

    AppTextField {
        id: code

        objectName: "solva-customer-code"
        Layout.fillWidth: true
        visible: root.login.codeSent
        label: qsTrId("solvaVerificationCode")
        text: root.login.code
        error: root.login.codeError
        inputMethodHints: Qt.ImhDigitsOnly
        onTextChanged: root.login.code = text
        onAccepted: root.verify()
        onVisibleChanged: if (visible) forceActiveFocus()

        CountdownButton {
            objectName: "solva-send-again"
            implicitHeight: 36
            text: qsTrId("solvaSendCode")
            busy: root.login.sending
            secondsLeft: root.login.secondsLeft
            onClicked: root.sendCode()
        }
    }

    NewsText {
        Layout.fillWidth: true
        visible: root.login.codeSent
        text: qsTrId("solvaEmailCodeSent")
        font: Theme.description
        color: Theme.onSurfaceVariant
    }

    FilledButton {
        objectName: root.login.codeSent ? "solva-verify-email" : "solva-send-code"
        Layout.fillWidth: true
        large: true
        enabled: root.sms.free
        busy: root.login.verifying || root.login.sending
        locked: busy || !root.login.codeSent && root.login.secondsLeft > 0
        text: root.login.codeSent ? qsTrId("solvaVerifyEmail") : qsTrId("solvaSendCode")
        label: locked && !busy ? root.login.secondsLeft + "s" : text
        onClicked: root.login.codeSent ? root.verify() : root.sendCode()
    }
}
