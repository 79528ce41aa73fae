import QtQuick
import QtQuick.Layouts
import Tarsil.Proxies
import Tarsil.Widgets

// Groups beside their nodes, or above them where there is little room.
ColumnLayout {
    id: root

    required property NodeSelectorController selector
    property alias nodes: panel.nodes
    readonly property bool narrow: width < 760

    function showSelected() {
        panel.showSelected()
    }

    spacing: 0

    DropDown {
        objectName: "proxy-group-menu"
        Layout.fillWidth: true
        Layout.margins: 12
        Layout.bottomMargin: 0
        visible: root.narrow
        options: Array.from(root.selector.groupNames, name => ({
            value: name,
            text: name === root.selector.carrier ? name + " · " + qsTrId("trafficGroup") : name
        }))
        value: root.selector.groupName
        onChosen: name => root.selector.chooseGroup(name)
    }

    RowLayout {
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
            id: panel

            Layout.fillWidth: true
            Layout.fillHeight: true
            selector: root.selector
            narrow: root.narrow
        }
    }
}
