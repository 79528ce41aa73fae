import QtQuick

// What all groups of options do alike: they are one stop of the Tab key, and within them the arrow keys, Home and End move.
// Each option has `focusPolicy: index === group.current ? Qt.StrongFocus : Qt.ClickFocus` and tells when it gets or loses
// the focus.
QtObject {
    id: root

    required property var options
    // The option that holds, or a list of those that do.
    required property var value
    required property Repeater items
    // A list from C++ is no array.
    readonly property bool several: typeof value === "object" && value?.length !== undefined
    readonly property int chosen: options.findIndex(option => holds(option.value))
    // Where the Tab key comes in, and from then on the one with the focus.
    property int current: Math.max(0, chosen)

    function holds(option: var): bool {
        return several ? value.includes(option) : value === option
    }

    function follow(index: int, focused: bool) {
        current = focused ? index : Math.max(0, chosen)
    }

    function move(event: KeyEvent) {
        const way = ({
            [Qt.Key_Left]: -1, [Qt.Key_Up]: -1, [Qt.Key_End]: -1,
            [Qt.Key_Right]: 1, [Qt.Key_Down]: 1, [Qt.Key_Home]: 1
        })[event.key] ?? 0
        event.accepted = way !== 0
        const start = ({ [Qt.Key_Home]: -1, [Qt.Key_End]: options.length })[event.key] ?? current
        let next = start + way
        while (items.itemAt(next)?.enabled === false) next += way
        if (way) items.itemAt(next)?.forceActiveFocus()
    }

    onChosenChanged: if (!items.itemAt(current)?.activeFocus) current = Math.max(0, chosen)
}
