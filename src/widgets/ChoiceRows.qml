pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts

// One of several options under each other, in a quick panel or popup. The one that holds has a check mark: at its end,
// or in the place of the icon where the options have none.
ColumnLayout {
    id: root

    required property var options
    required property var value

    // Also for the one that holds already: whoever has opened a panel to look at it is done with it.
    signal chosen(value: var)

    spacing: 0
    Layout.fillWidth: true
    Keys.onPressed: event => choices.move(event)

    OptionGroup {
        id: choices

        options: root.options
        value: root.value
        items: rows
    }

    Repeater {
        id: rows

        model: root.options.length

        ListRow {
            id: row

            required property int index
            readonly property var option: root.options[index] ?? { text: "" }
            readonly property bool hasIcon: option.icon !== undefined

            objectName: option.name ?? ""
            flush: true
            minimumHeight: Theme.pickerHeight
            iconSize: 30
            icon.name: hasIcon ? option.icon : selected ? "check" : " "
            text: option.text
            description: option.description ?? ""
            selected: option.value === root.value
            focusPolicy: index === choices.current ? Qt.StrongFocus : Qt.ClickFocus
            onActiveFocusChanged: choices.follow(index, activeFocus)
            role: Accessible.RadioButton
            isOn: selected
            onClicked: root.chosen(option.value)

            AppIcon {
                visible: row.selected && row.hasIcon
                name: "check"
                size: 24
                color: Theme.primary
            }
        }
    }
}
