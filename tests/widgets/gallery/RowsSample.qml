import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

GalleryPage {
    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "AdvancedSettingsControlRow"
            use: "A setting in a panel, with its switch or its buttons."

            AdvancedSettingsControlRow {
                icon.name: "hub"
                accent: Theme.orange
                text: qsTrId("systemProxy")
                description: qsTrId("systemProxyDesc")
                switchable: true
                value: true
                onToggled: on => value = on
            }
            AdvancedSettingsControlRow {
                icon.name: "system_update"
                accent: Theme.blue
                text: qsTrId("softwareUpdate")

                OutlinedButton { text: qsTrId("viewDetails") }
                TonalButton { text: qsTrId("checkUpdate") }
            }
        }

        Specimen {
            name: "AdvancedSettingsLinkRow"
            use: "A row in a panel that leads somewhere."

            AdvancedSettingsLinkRow {
                icon.name: "link"
                accent: Theme.azure
                text: qsTrId("bypassDomain")
                description: qsTrId("bypassDomainDesc")
            }
            AdvancedSettingsLinkRow {
                enabled: false
                icon.name: "tag"
                accent: Theme.violet
                text: qsTrId("mixedPort")
                description: "17980"
            }
        }

        Specimen {
            name: "SettingsOptionRow"
            use: "A row of a quick panel, with what it holds at its end."

            SettingsOptionRow {
                icon.name: "format_color_fill"
                text: qsTrId("colorSchemes")

                AppText {
                    text: qsTrId("fruitSaladScheme")
                    color: Theme.primary
                }
            }
        }

        Specimen {
            name: "UnfoldingSection"
            use: "For what few people need."

            UnfoldingSection {
                text: qsTrId("fakeipRange")
                description: "198.18.0.1/16"
                unfolded: true

                AppText {
                    Layout.fillWidth: true
                    text: qsTrId("dnsAdvancedRangeDescription")
                }
                OutlinedButton { text: qsTrId("edit") }
            }
        }
    }

    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "GroupTile, SwitchGroupTile"
            use: "The rows of a list that the user edits."

            ColumnLayout {
                spacing: 0

                SwitchGroupTile {
                    text: qsTrId("rule")
                    value: true
                    last: false
                    onToggled: on => value = on
                }
                SwitchGroupTile {
                    text: qsTrId("global")
                    first: false
                    last: false
                    onToggled: on => value = on
                }
                GroupTile {
                    text: qsTrId("direct")
                    first: false
                }
            }
        }

        SectionHeader { text: "SectionHeader" }

        Specimen {
            name: "SwitchListItem, OptionsListItem, SettingsListItem"
            use: "A list of settings from edge to edge: what switches, what offers options, what does something else."

            SwitchListItem {
                icon.name: "contrast"
                text: qsTrId("pureBlackMode")
                description: qsTrId("themeDesc")
                value: true
                onToggled: on => value = on
            }
            SwitchListItem {
                enabled: false
                icon.name: "lan"
                text: qsTrId("allowLan")
                value: true
            }
            OptionsListItem {
                objectName: "options-row"
                icon.name: "layers"
                text: qsTrId("stackMode")
                options: [{ value: "gVisor", text: "gVisor" }, { value: "System", text: "System" }]
                value: "System"
                onChosen: choice => value = choice
            }
            SettingsListItem {
                icon.name: "restart_alt"
                text: qsTrId("reset")
            }
        }
    }
}
