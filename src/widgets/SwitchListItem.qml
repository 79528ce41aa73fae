// A row that switches something: its own press does the same as the switch.
SettingsListItem {
    id: control

    property bool value: false

    signal toggled(value: bool)

    onClicked: toggled(!value)

    AppSwitch {
        objectName: control.objectName + "-switch"
        text: control.text
        checked: control.value
        onToggled: {
            control.toggled(checked)
            checked = Qt.binding(() => control.value)
        }
    }
}
