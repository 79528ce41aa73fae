import QtQuick
import Tarsil.Widgets

// What the operator says about a node, in small labels.
Row {
    id: root

    required property var tags

    spacing: 4

    Repeater {
        model: root.tags

        Rectangle {
            required property string modelData

            width: word.implicitWidth + 12
            height: word.implicitHeight + 4
            radius: 5
            color: Qt.alpha(Theme.onSurface, 0.06)

            AppText {
                id: word

                anchors.centerIn: parent
                text: parent.modelData
                font: Theme.textFont(11, 500)
                color: Theme.onSurfaceVariant
            }
        }
    }
}
