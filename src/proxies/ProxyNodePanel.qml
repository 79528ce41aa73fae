pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Proxies
import Tarsil.Widgets

// The nodes of the shown group: searched, sorted, tested and chosen.
Item {
    id: root

    required property NodeSelectorController selector
    required property bool narrow
    property alias nodes: list
    readonly property int margin: narrow ? 12 : 24
    // Those of a narrow window show only their icons.
    readonly property bool hasSmallButtons: Window.width < 520

    function showSelected() {
        list.currentIndex = Math.max(0, selector.selectedRow)
        list.positionViewAtIndex(list.currentIndex, ListView.Center)
    }

    Connections {
        target: root.selector

        function onGroupShown() {
            root.showSelected()
        }
    }

    ColumnLayout {
        id: tools

        x: root.margin
        y: root.narrow ? 8 : 16
        width: parent.width - 2 * x
        spacing: root.narrow ? 8 : Theme.rowGap

        RowLayout {
            spacing: Theme.gap

            AppText {
                objectName: "node-selector-group"
                Layout.fillWidth: true
                text: root.selector.groupName
                font: Theme.textFont(root.narrow ? 20 : 22, 900)
                maximumLineCount: 1
            }

            SelectorButton {
                objectName: "tarsil-selector-refresh"
                small: root.hasSmallButtons
                text: small ? qsTrId("refreshSubscription") : qsTrId("update")
                icon.name: "refresh"
                outline: Theme.line
                enabled: root.selector.refreshable || busy
                busy: root.selector.refreshing
                onClicked: root.selector.refreshNodes()
            }

            SelectorButton {
                objectName: "tarsil-selector-test"
                small: root.hasSmallButtons
                text: qsTrId("delayTest")
                Accessible.name: busy ? qsTrId("testingStatus") : text
                icon.name: "speed"
                fill: Theme.secondaryContainer
                enabled: root.selector.testable || busy
                busy: root.selector.testing
                onClicked: root.selector.testGroup()
            }
        }

        RowLayout {
            spacing: Theme.gap

            SearchField {
                objectName: "tarsil-selector-search"
                Layout.fillWidth: true
                fill: Theme.overlayTile
                text: root.selector.query
                onTextChanged: {
                    root.selector.query = text
                    root.showSelected()  // Enter takes no node that nobody sees
                }
            }

            IconButton {
                objectName: "tarsil-selector-sort"
                icon.name: "sort"
                text: qsTrId("sort")
                fill: Theme.overlayTile
                onClicked: order.open()

                PopupMenu {
                    id: order

                    x: (parent?.width ?? 0) - width
                    options: [
                        { value: NodeSelectorController.NodeSort.original, text: qsTrId("defaultText") },
                        { value: NodeSelectorController.NodeSort.delayAscending, text: qsTrId("delay") + " ↑" },
                        { value: NodeSelectorController.NodeSort.delayDescending, text: qsTrId("delay") + " ↓" },
                        { value: NodeSelectorController.NodeSort.name, text: qsTrId("name") }
                    ]
                    value: root.selector.sort
                    onChosen: sort => {
                        root.selector.sort = sort
                        list.currentIndex = 0
                        list.positionViewAtBeginning()
                    }
                }
            }
        }
    }

    // The widest texts that the buttons of the list show.
    LatencyButton { id: slow; visible: false; narrow: root.narrow; delay: 8888; accent: "black" }
    LatencyButton { id: untested; visible: false; narrow: root.narrow; delay: undefined; accent: "black" }

    ScrollList {
        id: list

        objectName: "tarsil-selector-nodes"
        x: root.margin
        y: tools.y + tools.height + 12
        width: parent.width - x
        height: parent.height - y - (root.narrow ? 10 : 1)
        clip: true
        bottomMargin: 20
        spacing: 8
        model: root.selector.nodes

        delegate: ProxyNodeTile {
            required property int index

            width: ListView.view.width - root.margin
            narrow: root.narrow
            latencyWidth: Math.max(slow.implicitWidth, untested.implicitWidth)
            onClicked: {
                list.currentIndex = index
                root.selector.chooseNode(name)
            }
            onTested: root.selector.testNode(name)
        }
    }

    EdgeFades {
        target: list
        barRoom: root.margin
        ground: Theme.overlay
    }

    AppText {
        anchors.centerIn: list
        visible: list.count === 0
        text: root.selector.query ? qsTrId("nothingFound") : qsTrId("noData")
        color: Theme.onSurfaceVariant
        onVisibleChanged: if (visible && root.selector.query) Speech.say(qsTrId("nothingFound"))
    }
}
