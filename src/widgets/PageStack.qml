import QtQuick
import QtQuick.Templates as T
import Tarsil.Widgets

// Pages inside a page: the first one stays, others open above it and are left again. C++ opens them by `requests` and
// gets the value that a page is left with.
T.StackView {
    id: root

    property ViewRequests requests
    readonly property bool compact: Window.width <= Theme.compactWidth
    // The open pages: { item, depth, left, answer, opener }. The opener gets the keyboard back.
    readonly property var opened: []

    component Slide: ParallelAnimation {
        id: slide

        property real fromX: 0
        property real toX: 0
        property real fromOpacity: 1
        property real toOpacity: 1

        NumberAnimation { property: "x"; from: slide.fromX; to: slide.toX; duration: Theme.moveTime; easing.type: Easing.OutCubic }
        NumberAnimation { property: "opacity"; from: slide.fromOpacity; to: slide.toOpacity; duration: Theme.moveTime }
    }

    // Opens a page. Once it is left, `left` is called with the value that it was left with, if any.
    function open(page: Component, properties: var, left: var): Item {
        const opener = Window.activeFocusItem
        const item = push(page, properties ?? {})
        if (!item) {
            if (left) left(undefined)
            return null
        }
        opened.push({ item: item, depth: depth, left: left, opener: opener })
        item.forceActiveFocus()
        return item
    }

    // Leaves the page on top.
    function leave(value: var) {
        opened[opened.length - 1].answer = value
        pop()
    }

    // Leaves this page and those above it, if it is still open.
    function takeAway(page: Item) {
        const place = opened.find(other => other.item === page)
        if (place) pop(get(place.depth - 2))
    }

    // What the back key does, if there is anything to go back from.
    function back(): bool {
        if ((currentItem as AppScaffold)?.goBack()) return true
        return pop() !== null
    }

    // Shows a SheetFrame beside the page, or in a narrow window above it.
    function showSheet(sheetView: Component, properties: var) {
        if (compact) {
            open(sheetView, properties, null)
            return
        }
        sheet.active = true
        const side = sheet.item as SideSheet
        side.show(sheetView, properties)
    }

    // Its pages would go after it, and their bindings miss what is gone already.
    Component.onDestruction: clear(T.StackView.Immediate)
    onDepthChanged: {
        while (opened.length && opened[opened.length - 1].depth > depth) {
            const page = opened.pop()
            // The view itself sets it first.
            Qt.callLater(() => page.opener?.forceActiveFocus())
            if (page.left) page.left(page.answer)
        }
    }

    pushEnter: Transition { Slide { fromX: 30; fromOpacity: 0 } }
    pushExit: Transition { Slide { toX: -30; toOpacity: 0 } }
    popEnter: Transition { Slide { fromX: -30; fromOpacity: 0 } }
    popExit: Transition { Slide { toX: 30; toOpacity: 0 } }

    Loader {
        id: sheet

        active: false
        sourceComponent: SideSheet {}
    }

    Connections {
        target: root.requests

        function onRequested(request: ViewRequest) {
            const page = root.open(Qt.createComponent(request.view), request.properties, value => request.answer(value))
            if (page) request.withdrawn.connect(() => root?.takeAway(page))  // the window may have ended
        }
    }
}
