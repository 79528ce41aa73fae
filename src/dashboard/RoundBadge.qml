import QtQuick
import Tarsil.Widgets

// The icon of a figure, on a round ground of its colour.
Rectangle {
    id: root

    required property string icon
    required property color accent
    // Whether the colour itself is the ground.
    property bool strong: false

    implicitWidth: strong ? 34 : 36
    implicitHeight: implicitWidth
    radius: width / 2
    color: strong ? accent : Theme.faint(accent)

    AppIcon {
        anchors.centerIn: parent
        name: root.icon
        color: root.strong ? "white" : root.accent
    }
}
