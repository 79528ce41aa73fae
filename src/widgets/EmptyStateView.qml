import QtQuick

// What stands in place of an empty list: a picture and a few words, a little above the middle.
Item {
    id: root

    required property string message
    default property alias picture: slot.data

    Column {
        anchors.horizontalCenter: parent.horizontalCenter
        y: Math.max(0, (root.height - height) * 0.375)
        width: root.width - 32
        spacing: 16

        Item {
            id: slot

            anchors.horizontalCenter: parent.horizontalCenter
            width: childrenRect.width
            height: childrenRect.height
        }

        AppText {
            width: parent.width
            text: root.message
            font: Theme.textFont(16, 700)
            opacity: 0.8
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
