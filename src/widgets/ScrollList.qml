import QtQuick
import QtQuick.Templates as T
import Tarsil.Widgets

// A list that scrolls, however long it is. It is one stop of the Tab key, and the arrow keys move between its rows if
// these have `focusPolicy: Qt.ClickFocus`.
ListView {
    id: root

    // Moved by what stands around it.
    property bool carried: false
    readonly property Item focusItem: Window.activeFocusItem

    signal userScrolled(distance: real)

    function isInRow(item: Item): bool {
        while (item && item !== currentItem) item = item.parent
        return item !== null
    }

    implicitHeight: contentHeight
    interactive: false
    activeFocusOnTab: true
    keyNavigationEnabled: true
    boundsBehavior: Flickable.StopAtBounds
    highlightMoveDuration: 0
    reuseItems: true
    clip: contentHeight > height
    // Else the Tab key would come back to the button in a row that it left from, and never to the row itself.
    onActiveFocusChanged: {
        const row = currentItem as T.Control
        const isOnRow = Array.from(contentItem.children).some(item => item.focus)
        if (!activeFocus && !isOnRow && row?.focusPolicy === Qt.ClickFocus) row.focus = true
    }
    // It may have been scrolled away.
    onFocusItemChanged: if (KeyboardUse.current && !carried && isInRow(focusItem))
        positionViewAtIndex(currentIndex, ListView.Contain)
    T.ScrollBar.vertical: ThinScrollbar {
        visible: size < 1 && !root.carried
        onPressedChanged: if (pressed) root.userScrolled(0)
    }

    UserScroll {
        view: root
        enabled: !root.carried
        onMoved: distance => root.userScrolled(distance)
    }
}
