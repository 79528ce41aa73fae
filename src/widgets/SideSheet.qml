import QtQuick
import QtQuick.Templates as T

// Shows a view at the right edge of the window, beside the page that it belongs to.
T.Drawer {
    id: root

    property bool blurred: true
    property real shade: 0.38
    property int maximumWidth: 360
    // Free above and below it; its corners are round then.
    property int inset: 0
    property Item view

    function show(component: Component, properties: var) {
        view?.destroy()
        view = component.createObject(contentItem, Object.assign({ beside: true }, properties)) as Item
        view.anchors.fill = contentItem
        const frame = view as SheetFrame
        if (frame) frame.closed.connect(close)
        open()
    }

    parent: T.Overlay.overlay
    edge: Qt.RightEdge
    dragMargin: 0
    width: Math.min(maximumWidth, (parent?.width ?? 0) - 40)
    height: parent?.height ?? 0
    verticalPadding: inset
    topInset: inset
    bottomInset: inset
    focus: true
    closePolicy: guard.visible ? T.Popup.CloseOnEscape : T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside
    onAboutToShow: guard.restart()
    onClosed: {
        view?.destroy()
        view = null
    }

    // qmllint disable unqualified
    T.Overlay.modal: DialogBackdrop {
        blurred: root.blurred
        shade: root.shade
    }
    // qmllint enable unqualified

    enter: Transition {
        NumberAnimation { duration: Theme.moveTime; easing.type: Easing.BezierSpline; easing.bezierCurve: Theme.showCurve }
    }
    exit: Transition {
        NumberAnimation { duration: Theme.changeTime; easing.type: Easing.OutCubic }
    }

    // qmllint disable deferred-property-id
    contentItem: FocusScope {
        focus: true

        ClickGuard {
            id: guard

            anchors.fill: parent
            z: 1
        }
    }
    // qmllint enable deferred-property-id
    background: Item {
        // Its right corners lie beyond the window's edge.
        Rectangle {
            width: parent.width + radius
            height: parent.height
            radius: root.inset > 0 ? Theme.overlayRadius : 0
            color: Theme.surface
        }
    }
}
