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

    // Placed by hand: a layout that changes its columns while the window is resized leaves its items where they were.
    Item {
        id: head

        readonly property bool stacked: title.implicitWidth + buttons.implicitWidth + 48 > width
        readonly property real titleEnd: stacked ? width : width - buttons.implicitWidth - Theme.gap

        Layout.fillWidth: true
        implicitHeight: (stacked ? title.height + 10 : 0) + buttons.implicitHeight

        AppIcon {
            anchors.verticalCenter: title.verticalCenter
            name: "shield"
            color: Theme.primary
        }

        AppText {
            id: title

            x: 20 + Theme.gap
            y: head.stacked ? 0 : (head.height - height) / 2
            width: head.titleEnd - x
            text: (root.status.groupName ? root.status.groupName + " · " : "") + qsTrId("preferredNodes")
            font: root.narrow ? Theme.textFont(16, 800) : Theme.panelTitle
            maximumLineCount: 1
        }

        RowLayout {
            id: buttons

            readonly property real wanted: head.stacked ? head.width : implicitWidth

            anchors.right: parent.right
            anchors.bottom: parent.bottom
            width: wanted
            spacing: Theme.gap

            TextButton {
                objectName: "tarsil-node-status-update"
                Layout.fillWidth: true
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
                objectName: "tarsil-node-status-delay-test"
                Layout.fillWidth: true
                Layout.fillHeight: true
                horizontalPadding: root.narrow ? 8 : 20
                text: qsTrId("delayTest")
                Accessible.name: busy ? qsTrId("testingStatus") : text
                shrinks: true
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

            readonly property int chosen: root.status.selectedRow

            objectName: "tarsil-node-status-scrollable-list"
            anchors.fill: parent
            clip: true
            spacing: root.narrow ? 7 : 10
            bottomMargin: 18
            model: root.status.nodes
            // The Tab key comes to the node in use. One that changes by itself scrolls nothing.
            highlightFollowsCurrentItem: activeFocus
            onChosenChanged: if (!activeFocus) currentIndex = Math.max(0, chosen)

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
            busy: root.status.loading && !root.status.direct
            icon: root.status.direct ? "alt_route" : "cloud_off"
            text: root.status.direct ? qsTrId("直连模式不使用节点。要选择节点，请先切换到规则或全局模式。")
                : busy ? qsTrId("loading") : qsTrId("proxyGroupEmpty")
        }
    }
}
