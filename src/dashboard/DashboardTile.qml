import QtQuick
import Tarsil.Widgets

// A figure's place on a card.
Rectangle {
    radius: Theme.radius
    color: Theme.tile
    border.width: 1
    border.color: Theme.line
}
