import QtQuick
import Tarsil.Dashboard
import Tarsil.Widgets

// The memory that program and core take. A press lets the core give back what it doesn't need.
FootCard {
    id: control

    required property CoreCardsController core

    objectName: "memory-info"
    text: qsTrId("memoryInfo")
    icon.name: "sd_card"
    Accessible.description: core.memory
    onClicked: core.freeMemory()

    onVisibleChanged: if (core) core.shown = visible
    Component.onCompleted: core.shown = visible
    Component.onDestruction: if (core) core.shown = false

    AppText {
        objectName: "memory-usage"
        text: control.core.memory
        font: Theme.textFont(13, 700)
        maximumLineCount: 1
        Accessible.ignored: true
    }
}
