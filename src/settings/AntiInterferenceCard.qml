import QtQuick
import QtQuick.Layouts
import Tarsil.Settings
import Tarsil.Widgets

// Other ways to the nodes, for networks that get in the way.
Panel {
    id: card

    required property SettingsControllers controllers
    readonly property AntiInterferenceController mode: controllers.antiInterference

    objectName: "advanced-campus-network-card"
    stretched: true
    Layout.fillHeight: true

    AdvancedSettingsCardHeader {
        icon.name: "shield"
        accent: Theme.violet
        text: qsTrId("campusNetworkMode")
        description: qsTrId("campusNetworkModeSubtitle")
    }

    AdvancedSettingsControlRow {
        objectName: "advanced-campus-network-switch"
        enabled: !card.mode.busy
        icon.name: "verified_user"
        accent: Theme.violet
        text: qsTrId("campusNetworkSwitch")
        description: qsTrId("campusNetworkSwitchDescription")
        switchable: true
        value: card.mode.enabled
        onToggled: value => card.mode.setAntiInterferenceMode(value)
    }

    AdvancedSettingsLinkRow {
        objectName: "advanced-campus-network-line-tile"
        icon.name: "alt_route"
        accent: Theme.violet
        text: qsTrId("campusNetworkLine")
        description: card.mode.route ? qsTrId("campusNetworkLineNumber").arg(card.mode.route) : qsTrId("none")
        onClicked: card.mode.chooseCampusEntryRoute()
    }

    Item { Layout.fillHeight: true }

    Notice {
        accent: Theme.violet
        text: qsTrId("campusNetworkInformation")
    }
}
