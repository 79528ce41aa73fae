pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Tools
import Tarsil.Widgets

// Proxies of the user's own, through which the traffic leaves behind the node; one at a time.
AppDialogFrame {
    id: root

    required property ChainProxyDialogController proxies
    readonly property string activeName: proxies.activeName
    readonly property bool busy: proxies.busyName !== ""

    objectName: "chain-proxy-dialog"
    maximumWidth: 840
    maximumHeight: 780
    icon: "hub"
    accent: Theme.azure
    title: qsTrId("chainProxy")
    subtitle: qsTrId("chainProxyDescription")
    spacing: 10

    headControls: TonalButton {
        id: add

        objectName: "chain-proxy-add"
        text: qsTrId("addProxy")
        icon.name: "add"
        enabled: root.proxies.editable
        onClicked: root.proxies.saveChainProxyEntry()
    }

    Notice {
        text: qsTrId("chainProxySessionNotice")
        accent: Theme.azure
    }

    RowLayout {
        Layout.fillWidth: true
        Layout.topMargin: 8
        Layout.bottomMargin: 2
        Layout.leftMargin: 2
        spacing: 8

        SpinningGearIcon { visible: active; active: root.activeName !== ""; size: 18 }
        AppIcon { visible: root.activeName === ""; name: "shield"; size: 18 }
        AppText {
            objectName: "chain-proxy-status"
            Layout.fillWidth: true
            text: root.busy ? qsTrId("loading")
                : root.activeName ? qsTrId("chainProxyActive") + " · " + root.activeName : qsTrId("chainProxyDisabled")
            font: Theme.textFont(14, 700)
            color: root.activeName && !root.busy ? Theme.legible(Theme.good) : Theme.onSurfaceVariant
        }
    }

    StatusView {
        Layout.fillWidth: true
        visible: rows.count === 0
        icon: "link_off"
        title: qsTrId("noChainProxy")
        text: qsTrId("noChainProxyDescription")
    }

    Repeater {
        id: rows

        model: root.proxies.entries
        onItemRemoved: add.focus = true  // the keyboard goes on there

        ChainProxyEntryRow {
            active: name === root.activeName
            locked: root.activeName !== "" && !active
            busy: name === root.proxies.busyName
            editable: root.proxies.editable
            onToggled: root.proxies.setChainProxyActive(name, !active)
            onEdited: root.proxies.saveChainProxyEntry(name)
            onDeleted: root.proxies.deleteChainProxyEntry(name)
        }
    }
}
