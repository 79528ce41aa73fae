import QtQuick

// Where a node stands.
Rectangle {
    id: root

    required property string flag
    required property color accent
    property int size: 36

    implicitWidth: size
    implicitHeight: size
    radius: 0.3 * size
    color: Qt.alpha(accent, 0.12)

    Text {
        anchors.centerIn: parent
        text: root.flag
        font.pixelSize: 0.56 * root.size
        Accessible.ignored: true
    }
}
