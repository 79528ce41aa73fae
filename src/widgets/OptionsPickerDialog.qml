pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts

// Offers several options, of which one holds. The answer is the place of the chosen one.
AppDialogFrame {
    id: root

    required property list<string> options
    property int selected: -1

    horizontalPadding: 12
    bottomPadding: 16
    titleInset: 12
    spacing: 0
    bodyWidth: 324
    onOpened: rows.itemAt(selected)?.forceActiveFocus()

    Repeater {
        id: rows

        model: root.options

        RadioListItem {
            required property string modelData
            required property int index

            Layout.fillWidth: true
            objectName: "dialog-option-" + index
            text: modelData
            selected: index === root.selected
            onClicked: root.answer(index)
        }
    }
}
