pragma ComponentBehavior: Bound

import QtQuick
import Tarsil.Settings
import Tarsil.Widgets

// The databases by which rules know countries and sites.
Panel {
    id: card

    required property SettingsControllers controllers
    readonly property GeodataController geodata: controllers.geodata

    objectName: "advanced-geodata-card"

    AdvancedSettingsCardHeader {
        icon.name: "cloud"
        accent: Theme.azure
        text: qsTrId("geodataSettings")
        description: qsTrId("geodataSettingsSubtitle")

        TonalButton {
            objectName: "advanced-update-all-geodata"
            text: qsTrId("updateAll")
            icon.name: "sync"
            busy: card.geodata.updatingAll
            onClicked: card.geodata.updateAllGeoResources()
        }
    }

    Repeater {
        model: [
            { name: "GEOIP", text: "GeoIP", icon: "location_pin", accent: Theme.orange },
            { name: "GEOSITE", text: "GeoSite", icon: "public", accent: Theme.green },
            { name: "MMDB", text: "MMDB", icon: "storage", accent: Theme.violet },
            { name: "ASN", text: "ASN", icon: "dns", accent: Theme.cyan }
        ]

        AdvancedSettingsControlRow {
            id: row

            required property var modelData
            required property int index

            ruled: index > 0
            iconSize: 42
            icon.name: modelData.icon
            accent: modelData.accent
            text: modelData.text

            IconButton {
                objectName: "advanced-update-" + row.modelData.name
                icon.name: "sync"
                text: qsTrId("update")
                Accessible.name: `${text} ${row.text}`
                busy: card.geodata.updating.includes(row.modelData.name)
                onClicked: card.geodata.updateGeoResource(row.modelData.name)
            }
        }
    }
}
