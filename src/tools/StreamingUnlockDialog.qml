pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Tools
import Tarsil.Widgets

// Which streaming and AI services work by the node in use.
AppDialogFrame {
    id: root

    required property StreamingUnlockPageController streaming
    readonly property bool running: streaming.running

    objectName: "streaming-dialog"
    maximumWidth: 780
    icon: "movie_filter"
    accent: Theme.violet
    title: qsTrId("streamingUnlockTest")
    subtitle: qsTrId("streamingUnlockTestDescription")
    spacing: 10
    closable: !running
    onRunningChanged: if (!running) Speech.say(qsTrId("availableCount") + " " + streaming.available)

    WrapRow {
        Layout.fillWidth: true
        Layout.bottomMargin: 4

        CountChip { text: qsTrId("platformCount") + " " + root.streaming.services.length }
        CountChip { objectName: "streaming-available"; text: qsTrId("availableCount") + " " + root.streaming.available }
        CountChip { objectName: "streaming-completed"; text: qsTrId("completedCount") + " " + root.streaming.completed }
        CountChip {
            objectName: "streaming-exit-region"
            visible: root.streaming.exitRegion !== ""
            icon: "public"
            text: qsTrId("streamingExitRegion") + " " + root.streaming.exitRegion
        }
    }

    Repeater {
        model: root.streaming.services.length

        StreamingRow {
            required property int index
            readonly property var service: root.streaming.services[index]

            platform: service.platform
            name: service.name
            text: service.text
            status: service.status
            testing: service.testing
            onRetested: root.streaming.retest(platform)
        }
    }

    actions: [
        OutlinedButton {
            objectName: "streaming-close"
            text: qsTrId("closeAction")
            enabled: !root.running
            onClicked: root.close()
        },
        FilledButton {
            objectName: "streaming-test-all"
            text: qsTrId("testAll")
            icon.name: "play_arrow"
            enabled: !root.running
            onClicked: root.streaming.testAll()
        }
    ]
}
