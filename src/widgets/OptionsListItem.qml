pragma ComponentBehavior: Bound

import QtQuick

// A row that shows which option holds, and offers the others in a dialog. Closed without a choice it changes nothing.
SettingsListItem {
    id: control

    required property var options
    required value
    readonly property Component picker: OptionsPickerDialog {
        title: control.text
        options: control.options
        value: control.value
        onAnswered: value => control.chosen(value)
        onClosed: destroy()
    }

    signal chosen(value: var)

    description: options.find(option => option.value === value)?.text ?? ""
    onClicked: (picker.createObject(control) as OptionsPickerDialog).open()
}
