pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Model
import Tarsil.Appearance
import Tarsil.Widgets

// Light or dark, and the colours.
ColumnLayout {
    id: root

    required property AppearanceController appearance

    objectName: "theme-quick-panel"
    spacing: 0

    ChoiceRows {
        options: [
            { value: Settings.ThemeMode.system, text: qsTrId("auto"), icon: "brightness_auto", name: "theme-auto" },
            { value: Settings.ThemeMode.light, text: qsTrId("light"), icon: "light_mode", name: "theme-light" },
            { value: Settings.ThemeMode.dark, text: qsTrId("dark"), icon: "dark_mode", name: "theme-dark" }
        ]
        value: root.appearance.themeMode
        onChosen: value => root.appearance.setThemeMode(value)
    }

    Divider {}

    SettingsOptionRow {
        objectName: "pure-black"
        text: qsTrId("pureBlackMode")
        icon.name: "contrast"
        switchable: true
        value: root.appearance.pureBlack
        onToggled: value => root.appearance.setPureBlack(value)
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
        Accessible.description: qsTrId(root.appearance.schemeNameId)
        onClicked: root.appearance.chooseColorScheme()

        AppText {
            text: qsTrId(root.appearance.schemeNameId)
            color: Theme.primary
            Accessible.ignored: true
        }
    }
}
