import QtQuick

// A gear that turns to and fro while something runs.
AppIcon {
    id: root

    property bool active: false

    name: "settings"
    color: "#16b86b"

    SequentialAnimation on rotation {
        running: root.active && root.visible && Theme.animated
        loops: Animation.Infinite
        onStopped: root.rotation = 0

        NumberAnimation { from: 0; to: 360; duration: 760 }
        NumberAnimation { from: 360; to: 0; duration: 760 }
    }
}
