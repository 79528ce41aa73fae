import QtQuick

// A row that switches something: its own press does the same as the switch.
SettingsListItem {
    id: control

    property bool value: false

    signal toggled(value: bool)

    Accessible.role: Accessible.CheckBox
    Accessible.checkable: true
    Accessible.checked: value
    onClicked: toggled(!value)

    AppSwitch {
        focusPolicy: Qt.NoFocus
        text: control.text
        value: control.value
        onToggled: value => control.toggled(value)
    }
}
