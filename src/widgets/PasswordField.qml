import QtQuick

// A secret to fill in. The eye shows it for a moment's check.
AppTextField {
    id: control

    property bool obscured: true

    echoMode: obscured ? TextInput.Password : TextInput.Normal
    passwordCharacter: "•"
    inputMethodHints: Qt.ImhSensitiveData | Qt.ImhNoPredictiveText | Qt.ImhNoAutoUppercase
    rightPadding: 52

    IconButton {
        anchors.right: parent.right
        anchors.rightMargin: 6
        y: control.topInset + (control.height - control.topInset - control.bottomInset - height) / 2
        size: 36
        icon.name: control.obscured ? "visibility" : "visibility_off"
        text: control.obscured ? qsTrId("showPassword") : qsTrId("hidePassword")
        onClicked: control.obscured = !control.obscured
    }
}
