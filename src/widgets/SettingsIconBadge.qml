import QtQuick

// An icon on a faint ground of its own colour.
Rectangle {
    id: root

    required property string icon
    required property color accent
    property int size: 44

    implicitWidth: size
    implicitHeight: size
    radius: 0.3 * size
    color: Theme.faint(accent)

    AppIcon {
        anchors.centerIn: parent
        name: root.icon
        size: root.size / 2
        color: root.accent
    }
}
