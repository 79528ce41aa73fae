import QtQuick
import QtQuick.Layouts
import Tarsil.App
import Tarsil.Backend
import Tarsil.Settings
import Tarsil.Widgets

// The first page: whose program this is, and how it looks and speaks.
AppScaffold {
    id: root

    required property SettingsControllers settings
    required property ApiStatusController apiStatus
    readonly property bool compact: width < 700

    titleBar: BrandBar {
        x: panels.x
        width: panels.width

        ApiStatusButton {
            status: root.apiStatus
        }
    }

    ScrollArea {
        id: scroll

        anchors.fill: parent
        contentHeight: panels.height + panels.y + 36

        GridLayout {
            id: panels

            x: (scroll.width - width) / 2
            y: 20
            width: Math.min(scroll.width - (root.compact ? 28 : 56), 1040)
            columns: root.compact ? 1 : 2
            rowSpacing: root.compact ? 16 : Theme.panelGap
            columnSpacing: Theme.panelGap

            Panel {
                Layout.preferredWidth: 1
                Layout.alignment: Qt.AlignTop

                AdvancedSettingsCardHeader {
                    icon.name: "palette"
                    accent: Theme.violet
                    text: qsTrId("theme")
                    description: qsTrId("themeDesc")
                }

                ThemeQuickPanel {
                    Layout.fillWidth: true
                    appearance: root.settings.appearance
                }
            }

            Panel {
                Layout.preferredWidth: 1
                Layout.alignment: Qt.AlignTop

                AdvancedSettingsCardHeader {
                    icon.name: "language"
                    accent: Theme.azure
                    text: qsTrId("language")
                }

                LocaleQuickPanel {
                    Layout.fillWidth: true
                    appearance: root.settings.appearance
                }
            }
        }
    }
}
