import QtQuick

// Takes all clicks for the time of a double click, so that its second one doesn't hit what its first one brought.
MouseArea {
    id: root

    function restart() {
        waiting.restart()
    }

    objectName: "click-guard"
    visible: waiting.running
    hoverEnabled: true

    Timer {
        id: waiting

        interval: Math.max(Theme.moveTime, Application.styleHints.mouseDoubleClickInterval)
    }
}
