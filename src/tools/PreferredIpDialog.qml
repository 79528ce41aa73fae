pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tarsil.Tools
import Tarsil.Widgets

// The fastest addresses of the network before the nodes, ready to be used.
AppDialogFrame {
    id: root

    required property PreferredIpPageController search
    readonly property bool busy: search.running || search.applying
    readonly property bool found: search.results.length > 0

    objectName: "preferred-ip-dialog"
    maximumWidth: 920
    maximumHeight: 840
    icon: "cloud"
    accent: Theme.orange
    title: qsTrId("cloudflarePreferredIp")
    subtitle: qsTrId("cloudflarePreferredIpDescription")
    closePolicy: search.applying ? T.Popup.NoAutoClose : T.Popup.CloseOnEscape
    closable: !search.applying

    Connections {
        target: root.search

        function onApplied() {
            root.close()
        }
    }

    Rectangle {
        Layout.fillWidth: true
        implicitHeight: status.implicitHeight + 32
        radius: Theme.radius
        color: Theme.overlayTile

        GridLayout {
            id: status

            x: 16
            y: 16
            width: parent.width - 32
            columns: 2
            columnSpacing: Theme.rowGap
            rowSpacing: 14

            Item {
                implicitWidth: 28
                implicitHeight: 28

                AppIcon {
                    visible: !root.busy
                    name: root.found ? "check_circle" : "cloud_off"
                    size: 28
                    color: root.found ? Theme.good : Theme.onSurfaceVariant
                }

                ProgressRing {
                    anchors.fill: parent
                    visible: root.busy
                }
            }

            ColumnLayout {
                spacing: 2

                AppText {
                    objectName: "preferred-ip-stage"
                    Layout.fillWidth: true
                    text: root.search.stageText
                    onTextChanged: text => { if (text) Speech.say(text) }
                    font: Theme.textFont(16, 900)
                }

                AppText {
                    objectName: "preferred-ip-counters"
                    Layout.fillWidth: true
                    text: root.search.counterLine
                    font: Theme.description
                    color: Theme.onSurfaceVariant
                }
            }

            ProgressLine {
                Layout.columnSpan: 2
                Layout.fillWidth: true
                implicitHeight: 8
                value: root.search.progress
                ink: root.search.running ? Theme.primary : Theme.good
                opacity: root.search.running ? 1 : 0.55
                Accessible.ignored: !root.search.running
            }
        }
    }

    StatusView {
        Layout.fillWidth: true
        visible: !root.search.running && !root.found
        icon: "cloud_off"
        text: qsTrId("optimizationFailed")
        news: ""  // the stage says it
    }

    GridLayout {
        Layout.fillWidth: true
        Layout.topMargin: 8
        visible: root.found
        columns: width >= 620 ? 3 : 1
        columnSpacing: 12
        rowSpacing: 10

        Repeater {
            model: root.search.highlights

            Rectangle {
                id: highlight

                required property var modelData

                Layout.fillWidth: true
                Layout.preferredWidth: 1
                implicitHeight: texts.implicitHeight + 28
                radius: Theme.radius
                color: Theme.overlayTile

                ColumnLayout {
                    id: texts

                    x: 16
                    y: 14
                    width: parent.width - 32
                    spacing: 2

                    AppText {
                        Layout.fillWidth: true
                        text: highlight.modelData.label
                        font: Theme.description
                        color: Theme.onSurfaceVariant
                    }

                    AppText {
                        Layout.fillWidth: true
                        text: highlight.modelData.value
                        font: Theme.textFont(22, 900)
                    }

                    AppText {
                        Layout.fillWidth: true
                        text: highlight.modelData.ip
                        font: Theme.bodySmall
                        color: Theme.onSurfaceVariant
                    }
                }
            }
        }
    }

    DataTable {
        objectName: "preferred-ip-results"
        Layout.fillWidth: true
        Layout.topMargin: 8
        visible: root.found
        model: root.search.results
        columns: [
            { title: qsTrId("ipAddress"), share: 0.34 },
            { title: qsTrId("currentNodeDelay"), share: 0.26, toRight: true },
            { title: qsTrId("downloadSpeed"), share: 0.24, toRight: true },
            { title: qsTrId("region"), share: 0.16, toRight: true }
        ]

        row: TableRow {
            id: row

            required property var modelData

            SelectableText { text: row.modelData.ip; font: Theme.textFont(14, 600) }
            AppText { text: row.modelData.latency }
            AppText { text: row.modelData.speed }
            AppText { text: row.modelData.region }
        }

        card: Rectangle {
            id: card

            required property var modelData

            width: ListView.view?.width ?? 0
            height: facts.implicitHeight + 24
            radius: Theme.radius
            color: Theme.overlayTile

            ColumnLayout {
                id: facts

                x: 16
                y: 12
                width: parent.width - 32
                spacing: 4

                SelectableText {
                    Layout.fillWidth: true
                    text: card.modelData.ip
                    font: Theme.textFont(15, 700)
                }

                AppText {
                    Layout.fillWidth: true
                    text: [card.modelData.latency, card.modelData.speed, card.modelData.region].join(" · ")
                    font: Theme.description
                    color: Theme.onSurfaceVariant
                }
            }
        }
    }

    actions: [
        OutlinedButton {
            objectName: "preferred-ip-scan"
            text: qsTrId("rerunOptimization")
            icon.name: "refresh"
            enabled: !root.busy
            onClicked: root.search.runScan()
        },
        FilledButton {
            objectName: "preferred-ip-apply"
            text: qsTrId("applyPreferredIps")
            icon.name: "check_circle"
            enabled: root.search.applying || !root.busy && root.found
            busy: root.search.applying
            onClicked: root.search.applyAll()
        }
    ]
}
