pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T

// Texts that a field offers above it while one types: what comes next stands below. The field keeps the keyboard; arrow
// keys and Enter work here.
Item {
    id: root

    property T.TextField field
    property var texts: []
    property bool all: false
    readonly property string typed: field?.text ?? ""
    // What stands in the field already isn't offered.
    readonly property var matches: texts.filter(
        text => all || text !== typed && text.toLowerCase().includes(typed.toLowerCase()))
    readonly property string marked: panel.visible ? matches[list.currentIndex] ?? "" : ""

    function toggleAll() {
        all = true
        field.forceActiveFocus()
        panel.visible = !panel.visible
    }

    function choose(text: string) {
        field.text = text
        field.textEdited()
        panel.close()
    }

    Connections {
        target: root.field

        function onTextEdited() {
            root.all = false
            list.currentIndex = -1
            if (root.field.activeFocus && root.matches.length) panel.open()
            else panel.close()
        }
        function onActiveFocusChanged() {
            if (!root.field.activeFocus) panel.close()
        }
    }

    Keys.onPressed: event => {
        const step = { [Qt.Key_Down]: 1, [Qt.Key_Up]: -1 }[event.key]
        const chooses = [Qt.Key_Return, Qt.Key_Enter].includes(event.key) && panel.visible && list.currentIndex >= 0
        event.accepted = step !== undefined || chooses || (event.key === Qt.Key_Escape && panel.visible)
        if (chooses) choose(matches[list.currentIndex])
        else if (event.key === Qt.Key_Escape) panel.close()
        else if (step && !panel.visible) toggleAll()
        else if (step) list.currentIndex = Math.max(0, Math.min(list.count - 1, list.currentIndex + step))
    }

    OverlayPanel {
        id: panel

        // Above the field; in a low window the list scrolls there.
        property real room: 0

        // A click on the field doesn't close it.
        parent: root.field
        y: -height - 2
        margins: 8
        width: root.width
        height: Math.min(260, list.contentHeight + 12, room)
        padding: 6
        radius: Theme.panelRadius
        transformOrigin: T.Popup.BottomLeft
        closePolicy: T.Popup.CloseOnPressOutsideParent
        onAboutToShow: room = root.field.mapToItem(window, 0, y + height).y - margins

        // qmllint disable deferred-property-id
        contentItem: ScrollList {
            id: list

            model: root.matches
            currentIndex: -1

            delegate: MenuRow {
                required property string modelData
                required property int index

                width: list.width
                focusPolicy: Qt.NoFocus
                text: modelData
                highlighted: list.currentIndex === index
                onClicked: root.choose(modelData)
            }
        }
        // qmllint enable deferred-property-id
    }
}
