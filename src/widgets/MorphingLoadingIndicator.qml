import QtQuick
import Tarsil.Widgets

// A shape that turns into the next one again and again, while something takes long.
Rectangle {
    id: root

    // On a ground of its own.
    property bool active: true
    property color ink: active ? Theme.onPrimaryContainer : Theme.primary

    implicitWidth: 48
    implicitHeight: 48
    radius: height / 2
    color: active ? Theme.primaryContainer : "transparent"
    Accessible.role: Accessible.ProgressBar
    Accessible.name: qsTrId("loading")

    MorphingStar {
        anchors.centerIn: parent
        width: Math.min(parent.width, parent.height)
        height: width
        color: root.ink

        NumberAnimation on phase {
            running: root.visible && Theme.animated
            loops: Animation.Infinite
            from: 0
            to: 7
            duration: 7000
        }

        RotationAnimator on rotation {
            running: root.visible && Theme.animated
            loops: Animation.Infinite
            from: 0
            to: 360
            duration: 4666
        }
    }
}
