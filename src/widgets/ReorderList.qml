import QtQuick

// A list whose rows are moved by their handles; each is a ReorderRow. It only tells where a row was dropped: whoever
// holds the list moves it there.
ScrollList {
    id: root

    // The row that is moved, or -1, how far it is, and where it would land.
    property int held: -1
    property real offset: 0
    property int target: -1
    property real heldHeight: 0

    property real pulled: 0
    property real startY: 0
    // How fast the list scrolls while the row is beyond its edge, in pixels a second.
    readonly property real speed: {
        if (held < 0 || settling.running) return 0
        const above = (currentItem?.y ?? 0) + offset - contentY
        const below = above + heldHeight - height
        return above < 0 && !atYBeginning ? Math.max(-600, 12 * above) : below > 0 && !atYEnd ? Math.min(600, 12 * below) : 0
    }

    // `to` is the place that the row has afterwards.
    signal moved(from: int, to: int)

    function take(index: int) {
        settling.complete()
        // The current row outlasts its way out of view.
        currentIndex = index
        heldHeight = currentItem.height + spacing
        startY = contentY
        pulled = 0
        target = index
        held = index
    }

    function pull(distance: real) {
        pulled = distance
        offset = pulled + contentY - startY
        const middle = currentItem.y + offset + currentItem.height / 2
        const found = indexAt(width / 2, middle)
        if (found >= 0) target = found
        else if (middle < originY) target = 0
        else if (middle > originY + contentHeight) target = count - 1
    }

    function drop() {
        settling.to = offsetAt(target)
        settling.start()
    }

    function offsetAt(index: int): real {
        const place = itemAtIndex(index)
        if (place === null) return offset
        const start = place.y - currentItem.y
        return index > held ? start + place.height - currentItem.height : start
    }

    highlightFollowsCurrentItem: false
    // The keyboard stops at what stands in the rows.
    activeFocusOnTab: false
    keyNavigationEnabled: false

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
            if (root.target !== from) root.moved(from, root.target)
        }
    }

    FrameAnimation {
        running: root.speed !== 0
        onTriggered: {
            const end = root.originY + root.contentHeight - root.height
            root.contentY = Math.max(root.originY, Math.min(end, root.contentY + root.speed * frameTime))
            root.pull(root.pulled)
        }
    }
}
