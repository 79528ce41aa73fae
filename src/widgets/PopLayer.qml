import QtQuick

// Holds a view that grows and turns into its place, and leaves the same way.
Item {
    id: root

    property real share: 1

    function enter() {
        entering.start()
    }
    function leave() {
        entering.stop()
        leaving.start()
    }

    anchors.fill: parent
    scale: share
    opacity: 0.6 + 0.4 * share
    rotation: 72 * (share - 1)

    NumberAnimation {
        id: entering

        target: root
        property: "share"
        from: 0
        to: 1
        duration: Theme.moveTime
        easing.type: Easing.BezierSpline
        easing.bezierCurve: Theme.popInCurve
    }

    NumberAnimation {
        id: leaving

        target: root
        property: "share"
        to: 0
        duration: Theme.moveTime
        easing.type: Easing.BezierSpline
        easing.bezierCurve: Theme.popOutCurve
        onFinished: root.destroy()
    }
}
