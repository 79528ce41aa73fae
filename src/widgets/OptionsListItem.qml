// A row that shows which option holds, and offers the others in a dialog. Closed without a choice it changes nothing.
SettingsListItem {
    id: control

    required property list<string> options
    required property int selected

    signal chosen(index: int)

    description: options[selected] ?? ""
    onClicked: picker.open()

    data: OptionsPickerDialog {
        id: picker

        title: control.text
        options: control.options
        selected: control.selected
        onAnswered: index => control.chosen(index)
    }
}
