import QtQuick
import Tarsil.Widgets

// Lies over the chat's page until it can be used, so that nobody sees it half-made.
Rectangle {
    id: root

    required property int progress

    color: Theme.surface

    ProgressLine {
        width: parent.width
        implicitHeight: 3
        radius: 0
        value: root.progress > 0 && root.progress < 100 ? root.progress / 100 : -1
    }

    AppIcon {
        anchors.centerIn: parent
        anchors.verticalCenterOffset: -32
        name: "support_agent"
        size: 120
        color: Theme.primary
        opacity: 0.07
    }
}
