import QtQuick
import QtQuick.Controls
import QtQuick.Layouts
import Tarsil.Widgets

// A page as settings pages are made.
Flickable {
    id: page

    readonly property bool compact: width < 640

    contentHeight: columns.height + 52
    ScrollBar.vertical: ThinScrollbar {}

    GridLayout {
        id: columns

        x: 18
        y: 18
        width: page.width - 36
        columns: page.compact ? 1 : 2
        rowSpacing: Theme.panelGap
        columnSpacing: Theme.panelGap

        Panel {
            Layout.columnSpan: parent.columns

            AdvancedSettingsCardHeader {
                icon: "system_update"
                accent: Theme.blue
                title: qsTrId("softwareUpdate")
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
                icon: "lan"
                accent: Theme.orange
                title: qsTrId("proxySettings")
                description: qsTrId("allowLanDesc")
            }

            AdvancedSettingsControlRow {
                icon: "hub"
                accent: Theme.orange
                title: qsTrId("systemProxy")
                description: qsTrId("systemProxyDesc")

                AppSwitch { text: qsTrId("systemProxy"); checked: true }
            }

            AdvancedSettingsControlRow {
                icon: "alt_route"
                accent: Theme.green
                title: qsTrId("allowLan")
                description: qsTrId("allowLanDesc")

                AppSwitch { text: qsTrId("allowLan") }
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
                icon: "public"
                accent: Theme.cyan
                title: qsTrId("ipv6Settings")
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

                AppSwitch { text: qsTrId("pureBlackMode") }
            }
        }
    }
}
