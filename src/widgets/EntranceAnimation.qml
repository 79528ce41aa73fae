import QtQuick

// Lets its target come in when it is first shown.
ParallelAnimation {
    id: root

    required property Item target

    running: true

    NumberAnimation {
        target: root.target
        property: "opacity"
        from: 0
        to: 1
        duration: Theme.moveTime
        easing.type: Easing.BezierSpline
        easing.bezierCurve: Theme.entranceCurve
    }

    NumberAnimation {
        target: root.target
        property: "scale"
        from: 0.7
        to: 1
        duration: Theme.moveTime
        easing.type: Easing.BezierSpline
        easing.bezierCurve: Theme.growthCurve
    }
}
