import QtQuick
import QtQuick.Layouts
import Tarsil.App
import Tarsil.Backend
import Tarsil.Settings
import Tarsil.Widgets

// The first page: the connection, and how the program looks and speaks.
ScrollPage {
    id: root

    required property SettingsControllers settings
    required property ApiStatusController apiStatus
    required property PowerSwitch power

    RowLayout {
        BrandMark { visible: Window.width <= Theme.compactWidth }

        Item { Layout.fillWidth: true }

        ApiStatusButton { status: root.apiStatus }
    }

    PowerButton {
        Layout.alignment: Qt.AlignHCenter
        power: root.power
    }

    AppText {
        objectName: "connection-state"
        Layout.alignment: Qt.AlignHCenter
        text: root.power.connecting ? qsTrId("connecting")
            : root.power.connected ? qsTrId("connected") : qsTrId("disconnected")
        font: Theme.titleLarge
    }

    GridLayout {
        Layout.fillWidth: true
        columns: root.narrow ? 1 : 2
        rowSpacing: Theme.panelGap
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
