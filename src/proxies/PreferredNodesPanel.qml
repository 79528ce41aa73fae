pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Proxies
import Tarsil.Widgets

// The nodes of the current group, to choose and to test.
Panel {
    id: root

    required property NodeStatusController status
    required property bool narrow
    readonly property int margin: narrow ? 14 : 24
    readonly property int smallText: narrow || width < 450 * Theme.scale ? Math.min(13, Theme.scaleByAppTextScale(12))
        : Theme.bodySmall.pixelSize

    objectName: "tarsil-node-status-list"
    stretched: true
    padding: margin
    topPadding: narrow ? 10 : 18
    bottomPadding: 1
    spacing: narrow ? 8 : Theme.rowGap

    GridLayout {
        id: head

        readonly property bool stacked: title.implicitWidth + update.implicitWidth + test.implicitWidth + 56 > width

        Layout.fillHeight: false
        columns: stacked ? 1 : 2
        columnSpacing: Theme.gap
        rowSpacing: 10

        RowLayout {
            spacing: Theme.gap

            AppIcon {
                name: "shield"
                color: Theme.primary
            }

            AppText {
                id: title

                Layout.fillWidth: true
                text: qsTrId("preferredNodes")
                font: root.narrow ? Theme.textFont(16, 800) : Theme.panelTitle
                maximumLineCount: 1
            }
        }

        RowLayout {
            spacing: Theme.gap

            TextButton {
                id: update

                objectName: "tarsil-node-status-update"
                Layout.fillWidth: head.stacked
                Layout.fillHeight: true
                Layout.minimumWidth: implicitWidth
                horizontalPadding: root.narrow ? 8 : 20
                text: qsTrId("update")
                icon.name: "refresh"
                fill: root.narrow ? Theme.primary : "transparent"
                ink: root.narrow ? Theme.onPrimary : Theme.primary
                outline: root.narrow ? "transparent" : Theme.line
                enabled: root.status.refreshable || busy
                busy: root.status.refreshing
                onClicked: root.status.refreshNodes()
            }

            TonalButton {
                id: test

                objectName: "tarsil-node-status-delay-test"
                Layout.fillWidth: head.stacked
                Layout.fillHeight: true
                horizontalPadding: root.narrow ? 8 : 20
                text: qsTrId("delayTest")
                icon.name: "speed"
                enabled: root.status.testable || busy
                busy: root.status.testing
                onClicked: root.status.testGroup()
            }
        }
    }

    Item {
        Layout.fillWidth: true
        Layout.fillHeight: true
        // The scroll bar stands in the panel's margin.
        Layout.rightMargin: 6 - root.margin

        // The widest texts of the rows.
        FigureText { id: slow; visible: false; text: qsTrId("referenceDelayValue").arg(8888); pixelSize: root.smallText }
        NodeTestButton { id: measured; visible: false; text: slow.text; pixelSize: root.smallText }
        NodeTestButton { id: unreachable; visible: false; text: qsTrId("nodeBackendOffline"); pixelSize: root.smallText }

        ScrollList {
            id: list

            objectName: "tarsil-node-status-scrollable-list"
            anchors.fill: parent
            clip: true
            spacing: root.narrow ? 7 : 10
            bottomMargin: 18
            model: root.status.nodes

            delegate: NodeStatusRow {
                required property int index

                width: ListView.view.width - root.margin + 6
                narrow: root.narrow
                locksTests: root.status.testing
                latencyWidth: slow.implicitWidth
                testWidth: Math.max(measured.implicitWidth, unreachable.implicitWidth)
                smallText: root.smallText
                onClicked: {
                    list.currentIndex = index
                    root.status.chooseNode(name)
                }
                onTested: root.status.testNode(name)
            }
        }

        EdgeFades {
            target: list
            barRoom: root.margin - 6
            ground: Theme.panel
        }

        StatusView {
            anchors.fill: parent
            visible: root.status.nodeCount === 0
            busy: root.status.loading
            icon: "cloud_off"
            text: busy ? qsTrId("loading") : qsTrId("proxyGroupEmpty")
        }
    }
}
