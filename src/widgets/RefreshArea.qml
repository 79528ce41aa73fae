import QtQuick

// A page that loads anew when it is pulled down beyond its beginning, by trackpad or wheel.
ScrollArea {
    id: root

    property bool refreshable: true
    property bool refreshing: false
    property real pulled: 0
    readonly property real pullNeeded: 64

    signal refresh

    onUserPulled: distance => {
        if (distance > 0 || refreshing || !refreshable) return
        pulled = Math.min(1.2 * pullNeeded, pulled - 0.3 * distance)
        released.restart()
    }

    // A wheel doesn't tell when it is let go; a pause says the same.
    Timer {
        id: released

        interval: 250
        onTriggered: {
            if (root.pulled >= root.pullNeeded) root.refresh()
            root.pulled = 0
        }
    }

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
