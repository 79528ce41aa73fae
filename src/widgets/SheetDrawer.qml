import QtQuick
import QtQuick.Templates as T

// What slides in from an edge of the window, and can be pushed out again.
T.Drawer {
    id: root

    property bool blurred: false
    property real shade: 0.32
    readonly property ClickGuard guard: ClickGuard {
        parent: root.contentItem
        anchors.fill: parent
        z: 1
    }

    parent: T.Overlay.overlay
    dragMargin: 0
    focus: true
    closePolicy: guard.visible ? T.Popup.CloseOnEscape : T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside
    onAboutToShow: guard.restart()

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
}
