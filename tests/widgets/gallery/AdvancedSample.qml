import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// A page as settings pages are made.
ScrollPage {
    id: page

    GridLayout {
        columns: page.narrow ? 1 : 2
        rowSpacing: Theme.panelGap
        columnSpacing: Theme.panelGap

        Panel {
            Layout.columnSpan: parent.columns

            AdvancedSettingsCardHeader {
                icon.name: "system_update"
                accent: Theme.blue
                text: qsTrId("softwareUpdate")
                description: qsTrId("checkUpdate")

                OutlinedButton { text: qsTrId("viewDetails") }
                FilledButton {
                    text: qsTrId("checkUpdate")
                    icon.name: "refresh"
                }
            }
        }

        Panel {
            Layout.alignment: Qt.AlignTop

            AdvancedSettingsCardHeader {
                icon.name: "lan"
                accent: Theme.orange
                text: qsTrId("proxySettings")
                description: qsTrId("allowLanDesc")
            }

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
                ruled: true
                icon.name: "alt_route"
                accent: Theme.green
                text: qsTrId("allowLan")
                description: qsTrId("allowLanDesc")
                switchable: true
            }

            AdvancedSettingsControlRow {
                ruled: true
                pressable: true
                icon.name: "dns"
                accent: Theme.orange
                text: qsTrId("intranetIP")
                description: "192.168.1.2"

                AppIcon { name: "chevron_right" }
            }

            AdvancedSettingsLinkRow {
                icon.name: "tag"
                accent: Theme.violet
                text: qsTrId("mixedPort")
                description: "17980"
            }

            AdvancedSettingsLinkRow {
                icon.name: "link"
                accent: Theme.azure
                text: qsTrId("bypassDomain")
                description: qsTrId("bypassDomainDesc")
            }
        }

        Panel {
            Layout.alignment: Qt.AlignTop

            AdvancedSettingsCardHeader {
                icon.name: "public"
                accent: Theme.cyan
                text: qsTrId("ipv6Settings")
                description: qsTrId("ipv6Desc")
            }

            OutlinedSettingsCard {
                AppText {
                    Layout.fillWidth: true
                    text: qsTrId("advancedSettingsSubtitle")
                    lineHeight: Theme.lineHeight
                }
            }

            SettingsOptionRow {
                icon.name: "brightness_auto"
                text: qsTrId("auto")
                selected: true
            }

            SettingsOptionRow {
                icon.name: "contrast"
                text: qsTrId("pureBlackMode")
                switchable: true
            }
        }
    }
}
