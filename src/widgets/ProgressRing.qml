import QtQuick
import Tarsil.Widgets

// Turns while something runs; with a `value` from 0 to 1 it tells how far it is.
Item {
    id: root

    property real value: -1
    property color color: Theme.primary
    property real stroke: width > 30 ? 3 : 2

    implicitWidth: 24
    implicitHeight: 24
    Accessible.role: Accessible.ProgressBar
    Accessible.name: qsTrId("loading")

    ProgressArc {
        anchors.fill: parent
        stroke: root.stroke
        color: Qt.alpha(root.color, 0.18)
    }

    ProgressArc {
        id: arc

        anchors.fill: parent
        stroke: root.stroke
        color: root.color
        share: root.value < 0 ? 0.28 : root.value

        RotationAnimator on rotation {
            running: root.value < 0 && root.visible && Theme.animated
            loops: Animation.Infinite
            from: 0
            to: 360
            duration: 1200
            onStopped: arc.rotation = 0
        }
    }
}
