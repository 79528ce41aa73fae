import QtQuick
import Tarsil.Widgets

// A button above the sign-in pages: a glyph, perhaps with a word beside it. On the brand panel it is white.
IconButton {
    id: control

    property bool overBrand: false
    property string label

    implicitWidth: label ? 140 : size
    size: 58
    glyphSize: 24
    radius: 16
    ink: overBrand ? "white" : Theme.onSurfaceVariant
    fill: overBrand ? Qt.alpha("white", 0.1) : Theme.tile
    ringColor: overBrand ? "white" : Theme.primary

    contentItem: Item {
        Row {
            anchors.centerIn: parent
            spacing: 10

            AppIcon {
                anchors.verticalCenter: parent.verticalCenter
                name: control.icon.name
                size: control.glyphSize
                color: control.ink
            }

            AppText {
                anchors.verticalCenter: parent.verticalCenter
                width: Math.min(TextWidth.of(text, font), 84)
                visible: text !== ""
                text: control.label
                font: Theme.button
                color: control.ink
                maximumLineCount: 2
                Accessible.ignored: true
            }
        }
    }

    Rectangle {
        x: control.width - 11
        y: -1
        width: 12
        height: 12
        visible: control.marked
        radius: 6
        color: "#ffc342"
        border.width: 1.5
        border.color: "white"
    }
}
