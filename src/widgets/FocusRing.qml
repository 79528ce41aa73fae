import QtQuick

// The mark of the control that the keyboard works on, around its ground.
Rectangle {
    id: root

    required property bool shown

    anchors.fill: parent
    anchors.margins: -4
    visible: shown
    radius: (parent as Rectangle).radius + 4
    color: "transparent"
    border.width: 2
    border.color: Theme.primary
}
