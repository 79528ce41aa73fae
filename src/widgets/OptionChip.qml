import QtQuick

// A ChoiceChip of an OptionGroup.
ChoiceChip {
    id: control

    required property int index
    required property OptionGroup group
    readonly property var option: group.options[index] ?? { text: "" }

    signal chosen(value: var)

    objectName: option.name ?? ""
    text: option.text
    icon.name: option.icon ?? ""
    selected: group.holds(option.value)
    focusPolicy: index === group.current ? Qt.StrongFocus : Qt.ClickFocus
    Accessible.role: group.several ? Accessible.CheckBox : Accessible.RadioButton
    onActiveFocusChanged: if (activeFocus) group.current = index
    onClicked: if (!selected || group.several) chosen(option.value)
}
