import QtQuick
import QtQuick.Templates as T

// A panel that comes up from the lower edge of the window and can be drawn down again.
T.Drawer {
    id: root

    default property alias body: column.items
    property real shade: 0.32

    parent: T.Overlay.overlay
    edge: Qt.BottomEdge
    dragMargin: 0
    width: parent?.width ?? 0
    height: Math.min(implicitContentHeight + topPadding + bottomPadding, 0.85 * (parent?.height ?? 0))
    topPadding: 18
    focus: true
    closePolicy: guard.visible ? T.Popup.CloseOnEscape : T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside
    onAboutToShow: guard.restart()

    // qmllint disable unqualified
    T.Overlay.modal: DialogBackdrop {
        blurred: false
        shade: root.shade
    }
    // qmllint enable unqualified

    enter: Transition {
        NumberAnimation { duration: Theme.moveTime; easing.type: Easing.BezierSpline; easing.bezierCurve: Theme.showCurve }
    }
    exit: Transition {
        NumberAnimation { duration: Theme.changeTime; easing.type: Easing.OutCubic }
    }

    background: Item {
        clip: true

        // Its lower corners lie below the edge.
        Rectangle {
            width: parent.width
            height: parent.height + Theme.overlayRadius
            radius: Theme.overlayRadius
            color: Theme.overlay
            border.width: 1
            border.color: Theme.overlayLine
        }

        Rectangle {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 6
            width: 28
            height: 4
            radius: 2
            color: Theme.onSurfaceVariant
        }
    }

    // qmllint disable deferred-property-id
    contentItem: ScrollColumn {
        id: column

        margin: 16
        focus: true

        ClickGuard {
            id: guard

            parent: column
            anchors.fill: parent
            z: 1
        }
    }
    // qmllint enable deferred-property-id
}
