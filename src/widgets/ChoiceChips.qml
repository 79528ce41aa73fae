pragma ComponentBehavior: Bound

import QtQuick

// One of several short options that are all seen. They are objects with `value`, `text` and perhaps `icon`, `enabled` or
// `busy`, as in all groups of options. If `value` is a list, each option that it names is on by itself.
Flow {
    id: root

    required property var options
    required property var value
    property int sidePadding: 16

    signal chosen(value: var)

    spacing: Theme.gap
    Keys.onPressed: event => choices.move(event)

    OptionGroup {
        id: choices

        options: root.options
        value: root.value
        items: chips
    }

    Repeater {
        id: chips

        model: root.options.length

        OptionChip {
            group: choices
            horizontalPadding: root.sidePadding
            onChosen: value => root.chosen(value)
        }
    }
}
