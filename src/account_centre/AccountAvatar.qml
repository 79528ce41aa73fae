import QtQuick

// The picture of whoever is signed in.
Item {
    id: root

    required property int size

    implicitWidth: size
    implicitHeight: size
    Accessible.role: Accessible.Graphic
    Accessible.name: qsTrId("personalCenter")

    Image {
        anchors.fill: parent
        source: "images/avatar/tarsil_robot.png"
        sourceSize.height: 2 * root.size
        asynchronous: true
        mipmap: true
    }
}
