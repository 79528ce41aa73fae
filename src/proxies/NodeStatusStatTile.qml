import QtQuick
import Tarsil.Widgets

// A figure of the node page and what it counts.
Rectangle {
    id: root

    required property string icon
    required property string label
    required property string value
    property bool narrow: false
    readonly property real need: Math.max(caption.longestWord, figure.longestWord) + 14  // to tear no word
    readonly property int margin: narrow ? 9 : width < 80 ? 7 : 11

    implicitHeight: narrow ? 15 + 44 * Theme.scale : 58 + 30 * Theme.scale
    radius: Theme.radius
    color: Theme.tile
    Accessible.role: Accessible.StaticText
    Accessible.name: label + " " + value

    UnbrokenText {
        id: caption

        x: root.margin
        y: root.narrow ? 5 : 10
        width: parent.width - 2 * x + 6
        height: figure.y - y
        text: root.label
        full: Theme.steadyFont(root.narrow ? 11 : 12, 500)
        color: Theme.onSurfaceVariant
        fontSizeMode: Text.Fit
        minimumPixelSize: 9
        Accessible.ignored: true
    }

    UnbrokenText {
        id: figure

        x: root.margin
        anchors.bottom: parent.bottom
        anchors.bottomMargin: root.narrow ? 5 : 10
        width: parent.width - 2 * x
        text: root.value
        full: Theme.textFont(root.narrow ? 17 : 22, 800)
        Accessible.ignored: true
    }

    AppIcon {
        anchors.right: parent.right
        anchors.bottom: parent.bottom
        anchors.margins: 12
        visible: !root.narrow && figure.contentWidth < root.width - 48
        name: root.icon
        size: 18
        opacity: 0.6
    }
}
