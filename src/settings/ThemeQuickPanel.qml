pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Model
import Tarsil.Settings
import Tarsil.Widgets

// Light or dark, and the colours.
ColumnLayout {
    id: root

    required property AppearanceController appearance

    objectName: "theme-quick-panel"
    spacing: 0

    ModeRow {
        objectName: "theme-auto"
        mode: Settings.ThemeMode.system
        text: qsTrId("auto")
        icon.name: "brightness_auto"
    }

    ModeRow {
        objectName: "theme-light"
        mode: Settings.ThemeMode.light
        text: qsTrId("light")
        icon.name: "light_mode"
    }

    ModeRow {
        objectName: "theme-dark"
        mode: Settings.ThemeMode.dark
        text: qsTrId("dark")
        icon.name: "dark_mode"
    }

    Divider {}

    SettingsOptionRow {
        objectName: "pure-black"
        text: qsTrId("pureBlackMode")
        icon.name: "contrast"
        onClicked: root.appearance.setPureBlack(!root.appearance.pureBlack)

        AppSwitch {
            focusPolicy: Qt.NoFocus  // the row itself is reached by keyboard
            text: qsTrId("pureBlackMode")
            checked: root.appearance.pureBlack
            onToggled: root.appearance.setPureBlack(checked)
        }
    }

    Divider {}

    SettingsOptionRow {
        objectName: "theme-color"
        text: qsTrId("themeColor")
        icon.name: "palette"
        onClicked: root.appearance.openThemeColorDialog()

        Rectangle {
            implicitWidth: 44
            implicitHeight: 44
            radius: 22
            color: root.appearance.primaryColor.valid ? root.appearance.primaryColor : Theme.primary

            SoftShadow {
                anchors.fill: parent
                z: -1
                radius: 22
                elevation: 4
                opacity: 0.26
            }
        }
    }

    Divider {}

    SettingsOptionRow {
        objectName: "color-schemes"
        text: qsTrId("colorSchemes")
        icon.name: "format_color_fill"
        onClicked: root.appearance.chooseColorScheme()

        AppText {
            width: Math.min(implicitWidth, 120)
            text: qsTrId(root.appearance.schemeNameId)
            horizontalAlignment: Text.AlignRight
            font: Theme.bodyMedium
            color: Theme.primary
        }
    }

    component ModeRow: SettingsOptionRow {
        required property int mode

        selected: root.appearance.themeMode === mode
        onClicked: root.appearance.setThemeMode(mode)
    }

    component Divider: Rectangle {
        Layout.fillWidth: true
        implicitHeight: 1
        color: Theme.line
    }
}
