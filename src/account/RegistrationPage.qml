import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tarsil.Account
import Tarsil.Widgets

// Where a new user makes his account.
SignInFrame {
    id: root

    required property RegistrationPageController registration

    function submit() {
        if (!form.check()) return
        button.forceActiveFocus()
        registration.submit()
    }

    objectName: "register-page"
    name: "register"
    title: qsTrId("createAccountTitle")
    subtitle: qsTrId("createAccountSubtitle")
    checked: form
    notice: code.hint
    hasBack: true
    T.StackView.onActivating: account.forceActiveFocus()

    Form {
        id: form

        fields: [account, code.field, password, confirmation, invitation]
    }

    // What is needed to send the code.
    Form {
        id: address

        fields: [account]
    }

    AppTextField {
        id: account

        objectName: "register-email-field"
        Layout.fillWidth: true
        large: true
        readOnly: root.registration.submitting
        label: qsTrId("email")
        placeholderText: qsTrId("enterEmail")
        icon: "mail"
        inputMethodHints: Qt.ImhEmailCharactersOnly | Qt.ImhNoAutoUppercase | Qt.ImhNoPredictiveText
        error: root.registration.accountFault && qsTrId(root.registration.accountFault)
        onTextChanged: root.registration.account = text
        onAccepted: (code.visible ? code.field : password).forceActiveFocus(Qt.TabFocusReason)

        SuffixMenu {
            objectName: "register-email-domain-dropdown"
            locked: root.registration.submitting
            suffixes: root.registration.suffixes
            suffix: root.registration.suffix
            onChosen: suffix => {
                account.text = account.text.replace(/@.*/, "")  // The domain that was typed gives way to the chosen one.
                root.registration.suffix = suffix
            }
        }
    }

    VerificationCodeField {
        id: code

        name: root.name
        address: account
        verification: root.registration.verification
        readOnly: root.registration.submitting
        onAccepted: password.forceActiveFocus(Qt.TabFocusReason)
        onSendWanted: {
            if (!address.check()) return
            root.registration.sendCode()
            field.forceActiveFocus()
        }
    }

    PasswordField {
        id: password

        objectName: "register-password-field"
        Layout.fillWidth: true
        large: true
        readOnly: root.registration.submitting
        label: qsTrId("password")
        placeholderText: qsTrId("enterPassword")
        icon: "lock"
        error: root.registration.passwordFault && qsTrId(root.registration.passwordFault)
        onTextChanged: root.registration.password = text
        onAccepted: confirmation.forceActiveFocus(Qt.TabFocusReason)
    }

    PasswordField {
        id: confirmation

        objectName: "register-confirm-password-field"
        Layout.fillWidth: true
        large: true
        readOnly: root.registration.submitting
        obscured: password.obscured
        hasEye: false
        label: qsTrId("confirmPassword")
        placeholderText: qsTrId("enterConfirmPassword")
        icon: "lock_reset"
        error: root.registration.confirmationFault && qsTrId(root.registration.confirmationFault)
        onTextChanged: root.registration.confirmation = text
        onAccepted: invitation.forceActiveFocus(Qt.TabFocusReason)
    }

    AppTextField {
        id: invitation

        objectName: "register-invitation-field"
        Layout.fillWidth: true
        large: true
        readOnly: root.registration.submitting
        label: root.registration.needsInvitation ? qsTrId("invitationCode") : qsTrId("invitationCodeOptional")
        placeholderText: qsTrId("enterInvitationCode")
        icon: "card_giftcard"
        inputMethodHints: codeHints
        error: root.registration.invitationFault && qsTrId(root.registration.invitationFault)
        onTextChanged: root.registration.invitation = text
        onAccepted: root.submit()
    }

    MainButton {
        id: button

        objectName: "register-submit-button"
        Layout.fillWidth: true
        Layout.topMargin: 12
        text: qsTrId("registerAction")
        icon.name: "person_add"
        busy: root.registration.submitting
        onClicked: root.submit()
    }

    BackToLogin {
        buttonName: "register-back-to-login"
        question: qsTrId("alreadyHaveAccount")
        onClicked: root.leave()
    }
}
