pragma ComponentBehavior: Bound

import QtQuick

// Cut, copy and paste for the text that it stands in, by the right mouse button.
TapHandler {
    id: root

    // A TextInput or TextEdit.
    required property var field

    function options(): var {
        const marked = field.selectedText !== "" && (field.echoMode ?? TextInput.Normal) === TextInput.Normal
        const entry = (action, text, enabled) => ({ value: action, name: "text-" + action, text: text, enabled: enabled })
        return [
            entry("cut", qsTrId("cut"), marked && !field.readOnly),
            entry("copy", qsTrId("copy"), marked),
            entry("paste", qsTrId("paste"), field.canPaste),
            entry("selectAll", qsTrId("selectAll"), field.length > 0)
        ]
    }

    readonly property Component menu: PopupMenu {
        options: root.options()
        onChosen: action => root.field[action]()
        onClosed: destroy()
    }

    acceptedButtons: Qt.RightButton
    onTapped: point => {
        field.forceActiveFocus(Qt.MouseFocusReason)
        const panel = menu.createObject(field, { x: point.position.x, y: point.position.y }) as PopupMenu
        panel.open()
    }
}
