import QtQuick
import Tarsil.Proxies
import Tarsil.Widgets

// The ground of the wide dashboard: the world, faintly, with the nodes.
Rectangle {
    id: root

    required property NodeMapController map
    // Where the cards begin.
    required property real horizon
    // What stands on the map besides the power button.
    required property rect cards
    // How much of it lies below the connection, behind which the map has its middle.
    required property real footHeight
    // The right edge of what stands in the middle at the top.
    required property real powerEnd
    // How much of its top lies behind the news.
    required property real newsHeight

    clip: true
    gradient: Gradient {
        GradientStop { position: 0; color: Qt.tint(Theme.surface, Qt.alpha(Theme.primary, 0.12)) }
        GradientStop { position: 1; color: Theme.surface }
    }

    NodeMapPage {
        y: -root.footHeight
        width: parent.width
        height: parent.height + root.footHeight
        map: root.map
        showRoute: false
        showAttribution: false
        landOpacity: 0.3
        takesWheel: false
        ground: Theme.surface
        closed: [
            Qt.rect(width / 2 - 90, 0, 180, height),
            Qt.rect(root.cards.x - 6, root.cards.y - 6 - y, root.cards.width + 12, root.cards.height + 12),
            Qt.rect(0, root.horizon - 6 - y, width, height)
        ]
        toolbar.x: width - toolbar.width - 30
        toolbar.y: root.newsHeight + 16 - y
        toolbar.visible: toolbar.x > root.powerEnd + 8
    }
}
