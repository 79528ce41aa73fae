pragma ComponentBehavior: Bound

import QtQuick
import Tarsil.Proxies
import Tarsil.Widgets

// All groups, each with the node that it uses.
Item {
    id: root

    required property NodeSelectorController selector

    ScrollList {
        id: list

        anchors.fill: parent
        anchors.leftMargin: 16
        anchors.bottomMargin: 12
        topMargin: 16
        bottomMargin: 4
        spacing: 9
        clip: true
        model: root.selector.groups
        currentIndex: root.selector.groupRow

        delegate: ProxyGroupRow {
            width: ListView.view.width - 16
            onClicked: root.selector.chooseGroup(name)
        }
    }

    EdgeFades {
        target: list
        ground: Theme.overlay
    }
}
