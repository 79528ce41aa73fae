pragma ComponentBehavior: Bound

import QtQuick

// One of several short options that are all seen. They are objects with `value`, `text` and perhaps `icon`, as in all
// groups of options.
Flow {
    id: root

    required property var options
    required property var value

    signal chosen(value: var)

    spacing: Theme.gap
    Keys.onPressed: event => keys.move(event)

    OptionKeys {
        id: keys

        options: chips
        chosen: root.options.findIndex(option => option.value === root.value)
    }

    Repeater {
        id: chips

        model: root.options.length

        ChoiceChip {
            required property int index
            readonly property var option: root.options[index] ?? { text: "" }

            objectName: option.name ?? ""
            text: option.text
            icon.name: option.icon ?? ""
            selected: option.value === root.value
            focusPolicy: index === keys.current ? Qt.StrongFocus : Qt.ClickFocus
            onClicked: if (!selected) root.chosen(option.value)
        }
    }
}
