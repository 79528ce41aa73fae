import QtQuick
import Tarsil.Widgets

// White on two colours. In the dark theme the pale accents would swallow it, so it stands on deeper ones there.
Rectangle {
    id: root

    function deep(accent: color): color {
        return Theme.dark ? Qt.tint(accent, Qt.alpha("black", 0.5)) : accent
    }

    implicitWidth: content.width + 20
    implicitHeight: content.height + 8
    radius: height / 2
    Accessible.role: Accessible.StaticText
    Accessible.name: label.text
    gradient: Gradient {
        orientation: Gradient.Horizontal

        GradientStop { position: 0; color: root.deep(Theme.primary) }
        GradientStop { position: 1; color: root.deep(Theme.tertiary) }
    }

    Row {
        id: content

        anchors.centerIn: parent
        spacing: 4

        AppIcon {
            anchors.verticalCenter: parent.verticalCenter
            name: "diamond"
            size: 14
            color: "white"
        }

        AppText {
            id: label

            text: "VIP"
            font: Theme.textFont(12, 800)
            color: "white"
            Accessible.ignored: true
        }
    }
}
