pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.AccountCentre
import Tarsil.Widgets

// A new password for the account. What was typed stays until it is accepted.
Panel {
    id: root

    required property AccountCenterController account

    function submit() {
        if (!form.check()) return
        button.forceActiveFocus()
        account.changePassword(current.text, next.text)
    }

    component Secret: PasswordField {
        Layout.fillWidth: true
        Layout.topMargin: 10
        readOnly: root.account.changingPassword
    }

    objectName: "account-password-card"
    spacing: 0

    Form {
        id: form

        fields: [current, next, again]
    }

    Connections {
        target: root.account

        function onPasswordChanged() {
            for (const field of form.fields) field.clear()
            form.forgive()
        }
        function onOldPasswordRefused() {
            if (button.activeFocus) current.forceActiveFocus(Qt.TabFocusReason)
        }
    }

    AdvancedSettingsCardHeader {
        text: qsTrId("changePasswordTitle")
        icon.name: "lock"
    }

    Secret {
        id: current

        objectName: "old-password-field"
        label: qsTrId("oldPassword")
        placeholderText: qsTrId("enterOldPassword")
        error: text ? "" : qsTrId("enterOldPassword")
        onAccepted: next.forceActiveFocus(Qt.TabFocusReason)
    }

    Secret {
        id: next

        objectName: "new-password-field"
        label: qsTrId("newPassword")
        placeholderText: qsTrId("enterNewPassword")
        error: text.length < 8 ? qsTrId("passwordTooShort") : ""
        onAccepted: again.forceActiveFocus(Qt.TabFocusReason)
    }

    Secret {
        id: again

        objectName: "confirm-password-field"
        label: qsTrId("confirmNewPassword")
        placeholderText: qsTrId("enterNewPassword")
        error: text !== next.text ? qsTrId("passwordsDoNotMatch") : ""
        onAccepted: root.submit()
    }

    GradientButton {
        id: button

        objectName: "save-password-button"
        Layout.topMargin: 18
        Layout.alignment: Qt.AlignRight
        Layout.preferredWidth: root.availableWidth >= 520 ? Math.max(240, implicitWidth) : root.availableWidth
        text: qsTrId("saveChanges")
        icon.name: "lock_reset"
        busy: root.account.changingPassword
        onClicked: root.submit()
    }
}
