import QtQuick.Layouts
import Tarsil.Settings
import Tarsil.System
import Tarsil.Widgets

// What happens when the computer or the program starts.
Panel {
    id: card

    required property SettingsControllers controllers

    objectName: "advanced-startup-card"

    AdvancedSettingsCardHeader {
        icon.name: "power_settings_new"
        accent: Theme.green
        text: qsTrId("startupSettings")
        description: qsTrId("startupSettingsDesc")
    }

    // These rows have no icons.
    ColumnLayout {
        Layout.leftMargin: card.width < 420 ? 0 : 60
        spacing: card.spacing

        LaunchAtLoginRow { launch: card.controllers.system.launchAtLogin }

        SettingSwitchRow {
            objectName: "advanced-auto-connect-switch"
            ruled: true
            setting: card.controllers.switches.autoRun
            text: qsTrId("autoRun")
            description: qsTrId("autoRunDesc")
        }
    }
}
