import QtQuick
import Tarsil.Widgets

// Stands in place of the chat's page until it can be used.
Item {
    id: root

    required property int progress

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
