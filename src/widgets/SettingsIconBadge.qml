import QtQuick

// An icon or a flag on a faint ground of its own colour.
Rectangle {
    id: root

    property string icon
    // Instead of the icon, if there is one.
    property string flag
    required property color accent
    property int size: 44
    // Only the icon, as large as the ground would be.
    property bool bare: false

    implicitWidth: size
    implicitHeight: size
    radius: 0.3 * size
    color: bare ? "transparent" : Theme.faint(accent)

    AppIcon {
        anchors.centerIn: parent
        name: root.flag || root.icon
        size: root.size * (root.bare ? 1 : root.flag ? 0.56 : 0.5)
        color: root.accent
        font.family: root.flag ? Application.font.family : Theme.iconFont
    }
}
