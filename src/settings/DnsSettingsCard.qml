import QtQuick
import QtQuick.Layouts
import Tarsil.Settings
import Tarsil.Widgets

// How names are resolved.
Panel {
    id: card

    required property SettingsControllers controllers
    readonly property DnsSettingsController dns: controllers.dns

    objectName: "advanced-dns-card"
    stretched: true
    Layout.fillHeight: true

    AdvancedSettingsCardHeader {
        icon.name: "dns"
        accent: Theme.blue
        text: qsTrId("dnsSettings")
        description: qsTrId("dnsSettingsSubtitle")
    }

    SettingSwitchRow {
        objectName: "advanced-override-dns-switch"
        setting: card.controllers.switches.overrideDns
        icon.name: "edit"
        accent: Theme.blue
        text: qsTrId("overrideDns")
        description: qsTrId("overrideDnsDesc")
    }

    AdvancedSettingsLinkRow {
        objectName: "advanced-dns-mode-tile"
        icon.name: "tune"
        accent: Theme.blue
        text: qsTrId("dnsMode")
        description: card.dns.mode
        onClicked: card.dns.chooseMode()
    }

    AdvancedSettingsLinkRow {
        objectName: "advanced-custom-dns-tile"
        icon.name: "storage"
        accent: Theme.blue
        text: qsTrId("customDnsServers")
        description: qsTrId("savedDnsServersCount").arg(card.dns.serverCount)
        onClicked: card.dns.editServers()
    }

    AdvancedSettingsLinkRow {
        objectName: "advanced-dns-options-tile"
        icon.name: "settings"
        accent: Theme.blue
        text: qsTrId("dnsAdvancedOptions")
        description: qsTrId("dnsAdvancedOptionsDescription")
        onClicked: card.dns.openOptions()
    }

    Item { Layout.fillHeight: true }

    ReconnectHint { dns: card.dns }

    Notice {
        accent: Theme.blue
        text: qsTrId("dnsOverrideInformation")
    }
}
