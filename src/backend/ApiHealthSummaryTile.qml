import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// A figure and what it counts. Two stand beside each other, equally wide.
Rectangle {
    id: root

    required property string label
    required property string value

    Layout.fillWidth: true
    Layout.fillHeight: true
    Layout.preferredWidth: 1
    implicitHeight: texts.implicitHeight + 36
    radius: 20
    color: Theme.tile
    border.width: 1
    border.color: Theme.line

    ColumnLayout {
        id: texts

        x: 20
        y: 18
        width: parent.width - 40
        spacing: 8

        AppText {
            Layout.fillWidth: true
            text: root.label
            font: Theme.textFont(13, 700)
            color: Theme.onSurfaceVariant
        }
        UnbrokenText {
            Layout.fillWidth: true
            text: root.value
            full: Theme.textFont(20, 800)
            maximumLineCount: 2
        }
    }
}
