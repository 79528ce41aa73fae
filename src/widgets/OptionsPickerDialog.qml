pragma ComponentBehavior: Bound

import QtQuick

// Offers several options, of which one holds. The answer is the value of the chosen one.
AppDialogFrame {
    id: root

    required property var options
    property var value

    onAboutToShow: {
        rows.currentIndex = Math.max(0, options.findIndex(option => option.value === value))
        rows.positionViewAtIndex(rows.currentIndex, ListView.Center)
        rows.forceActiveFocus()
    }

    list: ScrollList {
        id: rows

        model: root.options
        delegate: RadioListItem {
            required property var modelData
            required property int index

            width: ListView.view.width
            objectName: "dialog-option-" + index
            text: modelData.text
            selected: modelData.value === root.value
            focusPolicy: Qt.ClickFocus
            onClicked: root.answer(modelData.value)
        }
    }
}
