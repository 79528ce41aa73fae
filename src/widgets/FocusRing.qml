import QtQuick
import Tarsil.Widgets

// The mark of the control that the keyboard works on: around its ground, or inside where the surroundings would cut it.
Rectangle {
    id: root

    required property Item control
    property bool inside: false
    readonly property int distance: inside ? 0 : 4

    objectName: "focus-ring"
    anchors.fill: parent
    anchors.margins: -distance
    visible: KeyboardUse.current && control.activeFocus
    radius: (parent as Rectangle).radius + distance
    color: "transparent"
    border.width: 2
    border.color: Theme.primary
}
