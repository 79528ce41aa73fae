pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// One of several ways to pay, beside each other.
WrapRow {
    id: root

    required property var options
    required property var value

    signal chosen(value: var)

    spacing: 22
    Keys.onPressed: event => choices.move(event)

    OptionGroup {
        id: choices

        options: root.options
        value: root.value
        items: methods
    }

    Repeater {
        id: methods

        model: root.options.length

        Pressable {
            id: method

            required property int index
            readonly property var option: root.options[index] ?? { value: "", text: "" }
            readonly property bool selected: option.value === root.value

            objectName: "app-checkout-method-" + option.value
            verticalPadding: 7
            leftInset: -8
            rightInset: -8
            text: option.text
            focusPolicy: index === choices.current ? Qt.StrongFocus : Qt.ClickFocus
            onActiveFocusChanged: choices.follow(index, activeFocus)
            role: Accessible.RadioButton
            isOn: selected
            onClicked: if (!selected) root.chosen(option.value)

            contentItem: RowLayout {
                spacing: 10

                RadioMark { selected: method.selected }

                AppText {
                    Layout.fillWidth: true
                    text: method.text
                    font: Theme.textFont(14, method.selected ? 600 : 400)
                    Accessible.ignored: true
                }
            }

            background: ControlGround {
                control: method
                ink: Theme.onSurface
                radius: Theme.radius
            }
        }
    }
}
