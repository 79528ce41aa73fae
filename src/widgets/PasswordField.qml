import QtQuick

// A secret to fill in. The eye shows it for a moment's check; fields beside each other can share one by `obscured`.
AppTextField {
    id: control

    property bool obscured: true
    property bool hasEye: true

    echoMode: obscured ? TextInput.Password : TextInput.Normal
    passwordCharacter: "•"
    inputMethodHints: Qt.ImhSensitiveData | Qt.ImhNoPredictiveText | Qt.ImhNoAutoUppercase
    // It was opened to check what somebody typed, not for what comes after that.
    onTextChanged: if (hasEye && !activeFocus) obscured = true

    IconButton {
        visible: control.hasEye
        focusPolicy: Qt.TabFocus  // who clicks it goes on typing
        size: control.large ? 48 : 36
        icon.name: control.obscured ? "visibility" : "visibility_off"
        text: control.obscured ? qsTrId("showPassword") : qsTrId("hidePassword")
        onClicked: control.obscured = !control.obscured
    }
}
