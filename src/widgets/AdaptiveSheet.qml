import QtQuick

// A SideSheet that comes from the lower edge of a narrow window.
SideSheet {
    id: root

    readonly property bool low: (parent?.width ?? 0) <= Theme.compactWidth

    edge: low ? Qt.BottomEdge : Qt.RightEdge
    width: low ? parent?.width ?? 0 : Math.min(maximumWidth, (parent?.width ?? 0) - 40)
    height: (low ? 0.85 : 1) * (parent?.height ?? 0)

    background: Item {
        // Its lower corners lie below the window's edge.
        Rectangle {
            width: parent.width
            height: parent.height + radius
            radius: root.low ? Theme.overlayRadius : 0
            color: Theme.surface
        }
    }
}
