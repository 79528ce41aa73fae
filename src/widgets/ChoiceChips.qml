pragma ComponentBehavior: Bound

import QtQuick

// Several choices of which one holds. The options are objects with `value` and `text`.
Flow {
    id: root

    required property var options
    required property var value

    signal chosen(value: var)

    spacing: Theme.gap

    Repeater {
        model: root.options

        ChoiceChip {
            required property var modelData

            text: modelData.text
            selected: modelData.value === root.value
            onClicked: if (!selected) root.chosen(modelData.value)
        }
    }
}
