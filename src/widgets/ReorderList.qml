import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// A list whose rows are moved by their handles; each is a ReorderRow. It only tells where a row was dropped: whoever
// holds the list moves it there.
ScrollList {
    id: root

    // It is so much wider than its rows, at each side: for the one that is lifted, and for the scroll bar.
    readonly property int reach: 12

    // The row that is moved, or -1, how far it is, and where it would land.
    property int held: -1
    property real offset: 0
    property int target: -1
    property real heldHeight: 0

    property real pulled: 0
    property real startY: 0
    // How far the user pulls the row beyond the list's edge, and for how many seconds he does. So fast the list scrolls.
    property real beyond: 0
    property real beyondFor: 0

    // `to` is the place that the row has afterwards.
    signal moved(from: int, to: int)

    // Ends what still moves to its place; rows may have other numbers then.
    function settle() {
        settling.complete()
    }

    function take(index: int) {
        // The current row outlasts its way out of view.
        currentIndex = index
        heldHeight = currentItem.height + spacing
        startY = contentY
        pulled = 0
        target = index
        held = index
    }

    function pull(distance: real) {
        if (settling.running) return
        pulled = distance
        const wanted = pulled + contentY - startY
        const top = contentY - currentItem.y
        offset = Math.max(top, Math.min(top + height - currentItem.height, wanted))
        beyond = wanted - offset
        const middle = currentItem.y + offset + currentItem.height / 2
        const rowAt = y => indexAt(width / 2, y)
        const found = rowAt(middle) < 0 ? rowAt(middle + spacing) : rowAt(middle)  // it may be between two
        if (found >= 0) target = found
        else if (middle < (itemAtIndex(0)?.y ?? originY)) target = 0
        else if (middle > originY + contentHeight) target = count - 1
    }

    // Nobody waits for the end of a list with thousands of rows: after a second it gets faster and faster.
    function nextPlace(seconds: real): real {
        const speed = Math.max(-600, Math.min(600, 12 * beyond)) * Math.pow(2, Math.max(0, beyondFor - 1))
        return Math.max(originY, Math.min(originY + contentHeight - height, contentY + speed * seconds))
    }

    function drop() {
        beyond = 0
        settling.to = offsetAt(target)
        settling.start()
    }

    function giveBack() {
        target = held
        drop()
    }

    // The row that is moved is gone.
    function forget() {
        settling.stop()
        beyond = 0
        offset = 0
        held = -1
        currentIndex = -1
    }

    function offsetAt(index: int): real {
        const place = itemAtIndex(index)
        if (place === null) return offset
        const start = place.y - currentItem.y
        return index > held ? start + place.height - currentItem.height : start
    }

    // The rows are children of the list in the order in which they were made, and the Tab key would follow that.
    function sortRows() {
        const rows = Array.from(contentItem.children).filter(item => item.index >= 0)
        rows.sort((one, other) => one.index - other.index)
        for (let i = 1; i < rows.length; ++i) KeyboardUse.follow(rows[i - 1], rows[i])
        keepKeyboard(rows)
    }

    // A row that was deleted from within leaves it to the one that has taken its place. Not for the mouse: the arrow keys
    // that are to scroll then would move that row.
    function keepKeyboard(rows: var) {
        const row = KeyboardUse.current ? usedRow() : null
        if (!row || row.index >= 0 || rows.length === 0) return
        const next = rows.find(other => other.y >= row.y) ?? rows[rows.length - 1]
        next.nextItemInFocusChain().forceActiveFocus()
    }

    // To the same control of another row. The Tab key stops at all in between.
    function leave(event: KeyEvent) {
        const row = usedRow()
        const index = row?.index ?? -1
        const step = ({ [Qt.Key_Up]: -1, [Qt.Key_Down]: 1 })[event.key] ?? stepOf(event.key)
        const next = Math.max(0, Math.min(count - 1, index + step))
        event.accepted = index >= 0 && next !== index
        if (!event.accepted) return
        let place = 0
        for (let stop = row; stop !== activeItem && KeyboardUse.isIn(row, stop); ++place)
            stop = stop.nextItemInFocusChain()
        positionViewAtIndex(next, ListView.Contain)
        const other = itemAtIndex(next)
        let stop = other.nextItemInFocusChain()
        while (--place > 0 && KeyboardUse.isIn(other, stop.nextItemInFocusChain())) stop = stop.nextItemInFocusChain()
        stop.forceActiveFocus()
    }

    function sortSoon() {
        sorting.restart()
    }

    anchors.leftMargin: -reach
    anchors.rightMargin: -reach
    Layout.leftMargin: -reach
    Layout.rightMargin: -reach
    highlightFollowsCurrentItem: false
    // Only while a row is moved: the list would take the keyboard from the controls in it.
    currentIndex: -1
    // The keyboard stops at what stands in the rows.
    activeFocusOnTab: false
    keyNavigationEnabled: false
    Keys.onPressed: event => leave(event)

    Timer {
        id: sorting

        interval: 0
        onTriggered: root.sortRows()
    }

    NumberAnimation {
        id: settling

        target: root
        property: "offset"
        duration: Theme.changeTime
        easing.type: Easing.OutCubic
        onFinished: {
            const from = root.held
            root.held = -1
            root.offset = 0
            root.currentIndex = -1
            if (root.target === from) return
            root.moved(from, root.target)
            root.positionViewAtIndex(root.target, ListView.Contain)
        }
    }

    Shortcut {
        sequence: "Esc"
        enabled: root.held >= 0
        onActivated: root.giveBack()
    }

    // The list may have been scrolled by the wheel, too.
    FrameAnimation {
        running: root.held >= 0 && !settling.running
        onTriggered: {
            root.beyondFor = root.beyond === 0 ? 0 : root.beyondFor + frameTime
            if (root.beyond !== 0) root.contentY = root.nextPlace(frameTime)
            root.pull(root.pulled)
        }
    }
}
