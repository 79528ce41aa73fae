import QtQuick
import QtQuick.Layouts
import Tarsil.Account
import Tarsil.Widgets

// For the code that comes by e-mail, with the button that sends for it.
ColumnLayout {
    id: root

    required property VerificationCode verification
    // Begins the names of its parts.
    required property string name
    // Where the code is sent to.
    required property Item address
    property alias field: field
    property alias hint: hint
    property alias readOnly: field.readOnly

    signal accepted
    signal sendWanted

    visible: verification.needed
    spacing: 8

    Connections {
        target: root.verification

        function onRefused() {
            field.forceActiveFocus(Qt.TabFocusReason)
        }
        function onAddressRefused() {
            if (field.activeFocus) root.address.forceActiveFocus(Qt.TabFocusReason)
        }
    }

    AppTextField {
        id: field

        objectName: root.name + "-verification-field"
        Layout.fillWidth: true
        large: true
        label: qsTrId("emailVerificationCode")
        placeholderText: qsTrId("enterVerificationCode")
        icon: "shield"
        inputMethodHints: codeHints
        error: root.verification.fault && qsTrId(root.verification.fault)
        onTextChanged: root.verification.typed = text
        onAccepted: root.accepted()

        CountdownButton {
            objectName: root.name + "-send-code-button"
            Layout.minimumWidth: 108
            implicitHeight: 48
            radius: 11
            text: busy ? qsTrId("sendingVerificationCode") : qsTrId("sendVerificationCode")
            busy: root.verification.sending
            secondsLeft: root.verification.secondsLeft
            onClicked: root.sendWanted()
        }
    }

    AppText {
        id: hint

        objectName: root.name + "-email-delivery-hint"
        Layout.fillWidth: true
        visible: root.verification.secondsLeft > 0
        text: qsTrId("verificationEmailSent")
        font: Theme.bodySmall
        color: Theme.onSurfaceVariant
    }
}
