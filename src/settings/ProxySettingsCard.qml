import QtQuick
import Tarsil.Settings
import Tarsil.Widgets

// The local proxy service.
Panel {
    id: card

    required property SettingsControllers controllers
    readonly property ProxySettingsController proxy: controllers.proxy
    readonly property SettingSwitches switches: controllers.switches
    readonly property color accent: Theme.orange

    objectName: "advanced-proxy-card"

    AdvancedSettingsCardHeader {
        icon.name: "hub"
        accent: card.accent
        text: qsTrId("proxySettings")
        description: qsTrId("proxySettingsSubtitle")
    }

    AdvancedSettingsControlRow {
        icon.name: "tag"
        accent: card.accent
        text: qsTrId("mixedPort")
        description: qsTrId("mixedPortSharedDescription")

        TextButton {
            objectName: "advanced-mixed-port-button"
            text: card.proxy.mixedPort
            Accessible.name: qsTrId("mixedPort") + " " + text
            onClicked: card.proxy.editMixedPort()

            contentItem: AppText {
                text: card.proxy.mixedPort
                font: Theme.textFont(15, 900)
                color: Theme.primary
                verticalAlignment: Text.AlignVCenter
                Accessible.ignored: true
            }
        }
    }

    SettingSwitchRow {
        objectName: "advanced-allow-lan-switch"
        ruled: true
        setting: card.switches.allowLan
        icon.name: "link"
        accent: card.accent
        text: qsTrId("allowLan")
        description: qsTrId("allowLanDesc")
    }

    SettingSwitchRow {
        objectName: "advanced-system-proxy-switch"
        ruled: true
        setting: card.switches.systemProxy
        icon.name: "lan"
        accent: card.accent
        text: qsTrId("systemProxy")
        description: qsTrId("systemProxyDesc")
    }

    AdvancedSettingsControlRow {
        objectName: "advanced-bypass-domain-tile"
        ruled: true
        pressable: true
        icon.name: "alt_route"
        accent: card.accent
        text: qsTrId("bypassDomain")
        description: qsTrId("bypassDomainDesc")
        onClicked: card.proxy.editBypassDomains()

        AppIcon { name: "chevron_right" }
    }

    SettingSwitchRow {
        objectName: "advanced-bypass-routing-switch"
        ruled: true
        setting: card.switches.bypassDomainRouting
        icon.name: "route"
        accent: card.accent
        text: qsTrId("bypassDomainRouting")
        description: qsTrId("bypassDomainRoutingDesc")
    }

    AdvancedSettingsControlRow {
        objectName: "advanced-bypass-dns-tile"
        visible: card.switches.bypassDomainRouting.value
        ruled: true
        pressable: true
        icon.name: "dns"
        accent: card.accent
        text: qsTrId("bypassDomainDns")
        description: card.proxy.intranetDnsServer || qsTrId("bypassDomainSystemDns")
        onClicked: card.proxy.editIntranetDnsServer()

        AppIcon { name: "chevron_right" }
    }

    SettingSwitchRow {
        objectName: "advanced-auto-close-connections-switch"
        ruled: true
        setting: card.switches.closeConnections
        icon.name: "link_off"
        accent: card.accent
        text: qsTrId("autoCloseConnections")
        description: qsTrId("autoCloseConnectionsDesc")
    }

    AdvancedSettingsControlRow {
        objectName: "advanced-stack-mode-tile"
        ruled: true
        pressable: true
        icon.name: "layers"
        accent: card.accent
        text: qsTrId("stackMode")
        description: card.proxy.stackMode
        onClicked: card.proxy.chooseStackMode()

        AppIcon { name: "chevron_right" }
    }

    SettingSwitchRow {
        objectName: "advanced-auto-system-dns-switch"
        ruled: true
        setting: card.switches.autoSetSystemDns
        icon.name: "dns"
        accent: card.accent
        text: qsTrId("autoSetSystemDns")
    }

    SettingSwitchRow {
        objectName: "advanced-core-logs-switch"
        ruled: true
        setting: card.switches.openLogs
        icon.name: "article"
        accent: card.accent
        text: qsTrId("logcat")
        description: qsTrId("logcatDesc")
    }

    ListRow {
        flush: true
        leftInset: -4
        rightPadding: Theme.gap
        focusPolicy: Qt.NoFocus
        ground: Theme.tile
        icon.name: "link"
        iconSize: 22
        iconRoom: 48
        accent: card.accent
        titleFont: Theme.rowTitle
        text: qsTrId("proxyAccessAddress")
        description: card.proxy.address
        onClicked: copy.clicked()

        CopyButton {
            id: copy

            objectName: "advanced-copy-proxy-address"
            content: card.proxy.address
            Accessible.description: content
        }
    }
}
