import QtQuick

// The picture of whoever is signed in; an ornament, since his address stands beside it.
Item {
    id: root

    required property int size

    implicitWidth: size
    implicitHeight: size

    Image {
        anchors.fill: parent
        source: "images/avatar/tarsil_robot.png"
        sourceSize.height: 2 * root.size
        asynchronous: true
        mipmap: true
    }
}
