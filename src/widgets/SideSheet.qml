import QtQuick
import QtQuick.Templates as T
import Tarsil.Widgets

// Shows a view at the right edge of the window, beside the page that it belongs to.
T.Drawer {
    id: root

    property bool blurred: true
    property Item view

    function show(component: Component, properties: var) {
        view?.destroy()
        view = component.createObject(contentItem, Object.assign({ type: Looks.SheetType.sideSheet }, properties)) as Item
        view.anchors.fill = contentItem
        const frame = view as SheetFrame
        if (frame) frame.closed.connect(close)
        open()
    }

    parent: T.Overlay.overlay
    edge: Qt.RightEdge
    dragMargin: 0
    width: Math.min(360, (parent?.width ?? 0) - 40)
    height: parent?.height ?? 0
    focus: true
    onClosed: {
        view?.destroy()
        view = null
    }

    // qmllint disable unqualified
    T.Overlay.modal: DialogBackdrop { blurred: root.blurred }
    // qmllint enable unqualified

    enter: Transition {
        NumberAnimation { duration: Theme.moveTime; easing.type: Easing.BezierSpline; easing.bezierCurve: Theme.showCurve }
    }
    exit: Transition {
        NumberAnimation { duration: Theme.changeTime; easing.type: Easing.OutCubic }
    }

    contentItem: FocusScope { focus: true }
    background: Rectangle { color: Theme.surface }
}
