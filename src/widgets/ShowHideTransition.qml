import QtQuick

// Lets its content come and go. While it is away it takes no room, no input and no focus.
Item {
    id: root

    default property alias content: slot.data
    property bool shown: true
    // From where it slides in, and whither it leaves.
    property real slideX: 0
    property real slideY: 0
    // From 0 (away) to 1.
    property real share: shown ? 1 : 0

    implicitWidth: slot.childrenRect.width
    implicitHeight: slot.childrenRect.height
    visible: share > 0
    enabled: shown
    opacity: share
    clip: share < 1 && (slideX !== 0 || slideY !== 0)

    Behavior on share {
        NumberAnimation {
            duration: Theme.moveTime
            easing.type: Easing.BezierSpline
            easing.bezierCurve: root.shown ? Theme.showCurve : Theme.hideCurve
        }
    }

    Item {
        id: slot

        x: root.slideX * (1 - root.share)
        y: root.slideY * (1 - root.share)
        width: parent.width
        height: parent.height
    }
}
