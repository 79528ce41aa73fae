// A row of a group with a switch. What its own press does is up to the page: often the same.
GroupTile {
    id: control

    // For assistive tools, where the switch doesn't turn on what the text names.
    property string spokenSwitch: text

    selected: value

    AppSwitch {
        text: control.spokenSwitch
        value: control.value
        onToggled: value => control.toggled(value)
    }
}
