import QtQuick

// The mark of a website on white.
Rectangle {
    id: root

    // The name of its picture.
    required property string brand
    property int size: 52

    implicitWidth: size
    implicitHeight: size
    radius: 0.28 * size
    color: "white"
    border.width: 1
    border.color: "#e3e8f2"

    Image {
        anchors.centerIn: parent
        width: 0.6 * root.size
        height: width
        visible: root.brand !== "disneyPlus"
        source: visible ? `images/brands/${root.brand}.svg` : ""
        sourceSize.width: width
        sourceSize.height: height
    }

    // Its mark is its name.
    Text {
        anchors.centerIn: parent
        visible: root.brand === "disneyPlus"
        text: "Disney+"
        font.pixelSize: 0.32 * root.size
        font.weight: 900
        font.italic: true
        scale: Math.min(1, 0.72 * root.size / implicitWidth)
        color: "#113ccf"
    }
}
