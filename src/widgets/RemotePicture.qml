import QtQuick

// A picture from the net, whole and no wider than its room. One that doesn't come takes no place.
Image {
    id: root

    required property url address
    // What it may take.
    required property real room

    width: Math.min(implicitWidth, room)
    height: visible ? implicitHeight * width / implicitWidth : 0
    visible: implicitWidth > 0
    source: String(address) ? "image://remote/" + encodeURIComponent(address) : ""
    // More than any page shows.
    sourceSize.width: 1600
    asynchronous: true
    mipmap: true
}
