import QtQuick
import Tarsil.Widgets

// The ground of the wide dashboard: the world, faintly.
Rectangle {
    id: root

    readonly property real side: Math.max(width, height) * 1.27

    clip: true
    gradient: Gradient {
        GradientStop { position: 0; color: Qt.tint(Theme.surface, Qt.alpha(Theme.primary, 0.12)) }
        GradientStop { position: 1; color: Theme.surface }
    }

    Image {
        x: (root.width - width) / 2
        // 20 degrees north are in the middle.
        y: root.height / 2 - 0.443 * height
        width: root.side
        height: root.side
        source: "images/world_map_static.png"
        asynchronous: true
        mipmap: true
        opacity: Theme.dark ? 0.18 : 0.3
    }
}
