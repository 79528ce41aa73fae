import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// A figure's place on a card.
Rectangle {
    // Tiles beside each other share the width evenly.
    Layout.fillWidth: true
    Layout.preferredWidth: 1
    radius: Theme.radius
    color: Theme.tile
    border.width: 1
    border.color: Theme.line
}
