// A row of a group with a switch. What its own press does is up to the page: often the same.
GroupTile {
    id: control

    selected: value

    AppSwitch {
        text: control.text
        value: control.value
        onToggled: value => control.toggled(value)
    }
}
