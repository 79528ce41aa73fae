import QtQuick
import Tarsil.Widgets

// The way from the user to his node.
Rectangle {
    required property point from
    required property point to

    x: from.x
    y: from.y - height / 2
    width: Math.hypot(to.x - from.x, to.y - from.y)
    height: 3
    radius: 1.5
    antialiasing: true
    transformOrigin: Item.Left
    rotation: Math.atan2(to.y - from.y, to.x - from.x) * 180 / Math.PI
    gradient: Gradient {
        orientation: Gradient.Horizontal
        GradientStop { position: 0; color: Theme.primary }
        GradientStop { position: 1; color: "#39ff14" }
    }
}
