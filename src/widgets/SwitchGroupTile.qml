// A row of a group with a switch. Its own press switches too, or does something else.
GroupTile {
    id: control

    property bool value: false
    property bool pressSwitches: true

    signal toggled
    signal pressedElse

    selected: value
    onClicked: pressSwitches ? toggled() : pressedElse()

    AppSwitch {
        text: control.text
        checked: control.value
        onToggled: {
            control.toggled()
            checked = Qt.binding(() => control.value)
        }
    }
}
