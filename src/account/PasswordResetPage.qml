import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tarsil.Account
import Tarsil.Widgets

// Where a user who forgot his password sets a new one.
SignInFrame {
    id: root

    required property PasswordResetPageController recovery

    function submit() {
        if (!form.check()) return
        button.forceActiveFocus()
        recovery.submit()
    }

    objectName: "forgot-password-page"
    name: "forgot-password"
    title: qsTrId("forgotPasswordTitle")
    subtitle: qsTrId("forgotPasswordSubtitle")
    checked: form
    notice: code.hint
    hasBack: true
    T.StackView.onActivating: email.forceActiveFocus()

    Form {
        id: form

        fields: [email, code.field, password]
    }

    // What is needed to send the code.
    Form {
        id: address

        fields: [email]
    }

    AppTextField {
        id: email

        objectName: "forgot-password-email-field"
        Layout.fillWidth: true
        large: true
        readOnly: root.recovery.submitting
        label: qsTrId("email")
        placeholderText: qsTrId("enterEmailAddress")
        icon: "mail"
        inputMethodHints: Qt.ImhEmailCharactersOnly | Qt.ImhNoAutoUppercase | Qt.ImhNoPredictiveText
        error: root.recovery.emailFault && qsTrId(root.recovery.emailFault)
        onTextChanged: root.recovery.email = text
        onAccepted: code.field.forceActiveFocus(Qt.TabFocusReason)
    }

    VerificationCodeField {
        id: code

        name: root.name
        address: email
        verification: root.recovery.verification
        readOnly: root.recovery.submitting
        onAccepted: password.forceActiveFocus(Qt.TabFocusReason)
        onSendWanted: {
            if (!address.check()) return
            root.recovery.sendCode()
            field.forceActiveFocus()
        }
    }

    PasswordField {
        id: password

        objectName: "forgot-password-new-field"
        Layout.fillWidth: true
        large: true
        readOnly: root.recovery.submitting
        label: qsTrId("newPassword")
        placeholderText: qsTrId("enterNewPassword")
        icon: "lock"
        error: root.recovery.passwordFault && qsTrId(root.recovery.passwordFault)
        onTextChanged: root.recovery.password = text
        onAccepted: root.submit()
    }

    MainButton {
        id: button

        objectName: "forgot-password-submit-button"
        Layout.fillWidth: true
        Layout.topMargin: 12
        text: root.recovery.submitting ? qsTrId("resettingPassword") : qsTrId("resetPasswordAction")
        icon.name: "lock_reset"
        busy: root.recovery.submitting
        onClicked: root.submit()
    }

    BackToLogin {
        buttonName: "forgot-password-back-to-login"
        question: qsTrId("rememberedPassword")
        onClicked: root.leave()
    }
}
