import QtQuick
import Tarsil.Widgets

// The mark of the control that the keyboard works on: around its ground, or inside where the surroundings would cut it.
// There it keeps away from the border of what is chosen, or nobody could tell them apart.
Rectangle {
    id: root

    required property Item control
    property bool inside: false
    property color ink: Theme.primary
    readonly property int distance: !inside ? 4 : (parent as Rectangle).border.width > 1 ? -4 : 0

    objectName: "focus-ring"
    anchors.fill: parent
    anchors.margins: -distance
    visible: KeyboardUse.current && control.activeFocus
    radius: (parent as Rectangle).radius + distance
    color: "transparent"
    border.width: 2
    border.color: ink
}
