import QtQuick
import Tarsil.Widgets

// How much of the plan's traffic is used.
Rectangle {
    id: root

    required property real share

    implicitHeight: 5
    radius: height / 2
    color: Theme.line

    Rectangle {
        width: parent.width * root.share
        height: parent.height
        radius: parent.radius
        color: Theme.primary
    }
}
