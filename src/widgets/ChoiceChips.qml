pragma ComponentBehavior: Bound

import QtQuick

// One of several short options that are all seen. They are objects with `value`, `text` and perhaps `icon`, `enabled` or
// `busy`, as in all groups of options. If `value` is a list, each option that it names is on by itself.
Flow {
    id: root

    required property var options
    required property var value
    // What they belong to, for a screen reader where several such choices stand on a page.
    property string about
    property int sidePadding: 16
    // On one line; its own width follows the lines that it takes.
    readonly property real wholeWidth: {
        let whole = -spacing
        for (let i = 0; i < chips.count; ++i) whole += spacing + (chips.itemAt(i)?.implicitWidth ?? 0)
        return whole
    }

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
            Accessible.description: root.about
            onChosen: value => root.chosen(value)
        }
    }
}
