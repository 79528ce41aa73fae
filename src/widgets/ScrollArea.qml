import QtQuick
import QtQuick.Templates as T
import Tarsil.Widgets

// A page or a part of it that scrolls up and down. The control that the keyboard comes to is brought into view, and the
// paging keys work wherever no control takes them.
Flickable {
    id: root

    // Also while another program is in front: the page is to lie there still when the user comes back.
    property Item focusItem
    readonly property Item activeItem: Window.activeFocusItem
    readonly property size windowSize: Qt.size(Window.width, Window.height)

    signal userScrolled(distance: real)
    // Further than it goes.
    signal userPulled(distance: real)

    function reveal(item: Item) {
        const top = item.mapToItem(contentItem, 0, 0).y - 16
        const bottom = top + item.height + 32
        if (top < contentY) contentY = Math.max(-topMargin, top)
        else if (bottom > contentY + height) contentY = Math.max(0, Math.min(contentHeight - height, bottom - height))
    }

    function revealFocus() {
        // What takes no focus by itself stands around a control that was disabled.
        const takesFocus = focusItem?.activeFocusOnTab || (focusItem as T.Control)?.focusPolicy
        if (takesFocus && KeyboardUse.isIn(contentItem, focusItem)) reveal(focusItem)
    }

    contentWidth: width
    interactive: false
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: ThinScrollbar {}
    onActiveItemChanged: if (activeItem) focusItem = activeItem
    // A list in it first brings it into view there.
    onFocusItemChanged: if (KeyboardUse.current) Qt.callLater(revealFocus) // qmllint disable
    onWindowSizeChanged: if (KeyboardUse.current) resizing.restart()

    // In a window of another size the page is laid out anew.
    Timer {
        id: resizing

        interval: 100
        onTriggered: root.revealFocus()
    }

    UserScroll {
        id: user

        view: root
        onMoved: distance => root.userScrolled(distance)
        onPulled: distance => root.userPulled(distance)
    }

    Keys.onPressed: event => {
        const distance = ({
            [Qt.Key_Up]: -60,
            [Qt.Key_Down]: 60,
            [Qt.Key_PageUp]: -0.9 * height,
            [Qt.Key_PageDown]: 0.9 * height,
            [Qt.Key_Home]: -contentHeight,
            [Qt.Key_End]: contentHeight
        })[event.key] ?? 0
        event.accepted = distance < 0 ? !atYBeginning : distance > 0 && !atYEnd
        if (event.accepted) user.by(distance)
    }
}
