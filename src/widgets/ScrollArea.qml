import QtQuick
import QtQuick.Templates as T

// A page or a part of it that scrolls up and down. The control that the keyboard comes to is brought into view, and the
// paging keys work wherever no control takes them.
Flickable {
    id: root

    readonly property Item focusItem: Window.activeFocusItem

    function reveal(item: Item) {
        const top = item.mapToItem(contentItem, 0, 0).y - 16
        const bottom = top + item.height + 32
        if (top < contentY) scrollTo(top)
        else if (bottom > contentY + height) scrollTo(bottom - height)
    }

    function scrollTo(position: real) {
        contentY = Math.max(0, Math.min(contentHeight - height, position))
    }

    function holds(item: Item): bool {
        while (item && item !== contentItem) item = item.parent
        return item !== null
    }

    contentWidth: width
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: ThinScrollbar {}

    onFocusItemChanged: {
        const byKeyboard = [Qt.TabFocusReason, Qt.BacktabFocusReason, Qt.ShortcutFocusReason]
        if (byKeyboard.includes(focusItem?.focusReason) && holds(focusItem)) reveal(focusItem)
    }

    Keys.onPressed: event => {
        const steps = {
            [Qt.Key_Up]: -60,
            [Qt.Key_Down]: 60,
            [Qt.Key_PageUp]: -0.9 * height,
            [Qt.Key_PageDown]: 0.9 * height,
            [Qt.Key_Home]: -contentHeight,
            [Qt.Key_End]: contentHeight
        }
        const before = contentY
        scrollTo(contentY + (steps[event.key] ?? 0))
        event.accepted = contentY !== before
    }
}
