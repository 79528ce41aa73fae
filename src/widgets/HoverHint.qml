import QtQuick

// A line beside its parent, once the pointer has rested there for a moment.
Loader {
    id: root

    required property string text
    required property bool wanted
    // Where something below is meant to be read.
    property bool above: false

    // A button that its press has hidden keeps the keyboard.
    active: wanted && visible && text !== ""
    source: Qt.resolvedUrl("HintPanel.qml")
    onLoaded: {
        const hint = item as HintPanel
        hint.parent = parent
        hint.above = above
        hint.text = Qt.binding(() => root.text)
        hint.open()
    }
}
