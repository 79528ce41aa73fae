import QtQuick
import QtQuick.Layouts
import Tarsil.Proxies
import Tarsil.Widgets

// Groups beside their nodes, or above them where there is little room.
ColumnLayout {
    id: root

    required property NodeSelectorController selector
    readonly property bool narrow: width < 760
    readonly property bool isEmpty: selector.groupNames.length === 0

    signal closed

    spacing: 0

    NodeSelectorHeader {
        Layout.fillWidth: true
        narrow: root.narrow
        onClosed: root.closed()
    }

    Divider {}

    StatusView {
        Layout.fillWidth: true
        Layout.fillHeight: true
        visible: root.isEmpty
        busy: root.selector.loading
        icon: "cloud_off"
        text: busy ? qsTrId("loading") : qsTrId("proxyGroupEmpty")
        action: busy ? "" : qsTrId("update")
        actionName: "tarsil-selector-empty-refresh"
        actionIcon: "refresh"
        actionEnabled: root.selector.refreshable
        actionBusy: root.selector.refreshing
        onTriggered: root.selector.refreshNodes()
    }

    ProxyGroupMenu {
        Layout.fillWidth: true
        Layout.margins: 12
        Layout.bottomMargin: 0
        visible: root.narrow && !root.isEmpty
        names: root.selector.groupNames
        value: root.selector.groupName
        onChosen: name => root.selector.chooseGroup(name)
    }

    RowLayout {
        visible: !root.isEmpty
        spacing: 0

        ProxyGroupListPanel {
            Layout.preferredWidth: Math.round(0.32 * root.width)
            Layout.fillHeight: true
            visible: !root.narrow
            selector: root.selector
        }

        Rectangle {
            Layout.fillHeight: true
            implicitWidth: 1
            visible: !root.narrow
            color: Theme.line
        }

        ProxyNodePanel {
            Layout.fillWidth: true
            Layout.fillHeight: true
            selector: root.selector
            narrow: root.narrow
        }
    }
}
