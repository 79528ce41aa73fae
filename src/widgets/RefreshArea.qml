import QtQuick

// A page that loads anew when it is pulled down beyond its beginning.
ScrollArea {
    id: root

    property bool refreshing: false
    readonly property real pulled: Math.max(0, -verticalOvershoot)
    readonly property real pullNeeded: 64

    signal refresh

    boundsBehavior: Flickable.DragOverBounds
    onDraggingChanged: if (!dragging && pulled >= pullNeeded && !refreshing) refresh()

    ProgressRing {
        parent: root
        anchors.horizontalCenter: parent.horizontalCenter
        y: root.refreshing ? 40 : Math.min(40, root.pulled - height)
        z: 1
        visible: root.refreshing || root.pulled > 0
        stroke: 2.5
        value: root.refreshing ? -1 : Math.min(1, root.pulled / root.pullNeeded)
    }
}
