import QtQuick

// A word about a state, in the colour of its meaning: Theme.good, waiting, information or error.
Rectangle {
    id: root

    required property string text
    required property color accent

    implicitWidth: label.implicitWidth + 24
    implicitHeight: label.implicitHeight + 11
    radius: height / 2
    color: Theme.faint(accent)

    AppText {
        id: label

        anchors.centerIn: parent
        width: Math.min(implicitWidth, root.width - 16)
        text: root.text
        font: Theme.badge
        color: Theme.legible(root.accent)
        maximumLineCount: 1
    }
}
