import QtQuick
import QtQuick.Templates as T

// Shows where a long page or list stands, and can be dragged: `ScrollBar.vertical: ThinScrollbar {}`.
T.ScrollBar {
    id: control

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    padding: 2
    minimumSize: 0.08
    visible: size < 1
    onPositionChanged: moved.restart()

    Timer {
        id: moved

        interval: 800
    }

    contentItem: Rectangle {
        implicitWidth: 6
        implicitHeight: 6
        radius: 3
        color: Theme.onSurfaceVariant
        opacity: control.pressed ? 0.7 : control.hovered ? 0.55 : moved.running ? 0.4 : 0.2

        Behavior on opacity { NumberAnimation { duration: Theme.changeTime } }
    }
}
