import QtQuick

// A thin line that fills with its `value` from 0 to 1; without a value a part of it wanders while something runs.
Rectangle {
    id: root

    property real value: -1
    property color ink: Theme.primary
    readonly property bool wanders: value < 0

    implicitWidth: 200
    implicitHeight: 4
    radius: height / 2
    color: Qt.alpha(ink, 0.18)
    clip: wanders
    Accessible.role: Accessible.ProgressBar
    Accessible.name: qsTrId("loading")

    Rectangle {
        id: bar

        width: parent.width * (root.wanders ? 0.35 : Math.min(1, root.value))
        height: parent.height
        radius: root.radius
        color: root.ink

        Behavior on width {
            enabled: !root.wanders
            NumberAnimation { duration: Theme.changeTime }
        }

        XAnimator on x {
            running: root.wanders && root.visible && Theme.animated
            loops: Animation.Infinite
            from: -bar.width
            to: root.width
            duration: 1400
            easing.type: Easing.InOutSine
            onStopped: bar.x = 0
        }
    }
}
