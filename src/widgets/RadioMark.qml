import QtQuick

// Shows which one of several options holds. The row around it is pressed.
Rectangle {
    id: root

    required property bool selected

    implicitWidth: 20
    implicitHeight: 20
    radius: width / 2
    color: "transparent"
    border.width: 2
    border.color: selected ? Theme.primary : Theme.outline

    Rectangle {
        anchors.centerIn: parent
        width: 10
        height: 10
        radius: 5
        color: Theme.primary
        scale: root.selected ? 1 : 0

        Behavior on scale { NumberAnimation { duration: Theme.changeTime; easing.type: Easing.OutCubic } }
    }
}
