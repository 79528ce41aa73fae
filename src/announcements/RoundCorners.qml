import QtQuick
import Qt5Compat.GraphicalEffects

// Takes the corners off a picture.
OpacityMask {
    id: root

    maskSource: Item {
        width: root.width
        height: root.height

        Rectangle {
            anchors.fill: parent
            radius: 16
        }
    }
}
