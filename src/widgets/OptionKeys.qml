import QtQuick

// Makes a group of options one stop of the Tab key, within which the arrow keys move:
// `focusPolicy: index === keys.current ? Qt.StrongFocus : Qt.ClickFocus`, and `Keys.onPressed: event => keys.move(event)`
// in the group.
QtObject {
    id: root

    required property Repeater options
    // The place of the option that holds, or -1.
    required property int chosen
    property int current: Math.max(0, chosen)

    function move(event: KeyEvent) {
        const way = ({ [Qt.Key_Left]: -1, [Qt.Key_Up]: -1, [Qt.Key_Right]: 1, [Qt.Key_Down]: 1 })[event.key] ?? 0
        event.accepted = way !== 0
        let next = current + way
        while (options.itemAt(next)?.enabled === false) next += way
        if (!way || !options.itemAt(next)) return
        options.itemAt(next).forceActiveFocus()
        current = next
    }

    onChosenChanged: if (!options.itemAt(current)?.activeFocus) current = Math.max(0, chosen)
}
