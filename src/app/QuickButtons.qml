import QtQuick
import Tarsil.Backend
import Tarsil.Settings
import Tarsil.Widgets

// At hand on the first page: how the program speaks and looks, and whether its servers answer.
Row {
    id: root

    required property SettingsControllers settings
    required property ApiStatusController apiStatus

    AppearancePopups {
        id: popups

        appearance: root.settings.appearance
    }

    ApiStatusButton { status: root.apiStatus }

    IconButton {
        id: language

        objectName: "tarsil-mobile-language"
        icon.name: "translate"
        text: qsTrId("language")
        onClicked: popups.openLanguages(language)
    }

    IconButton {
        id: theme

        objectName: "tarsil-mobile-theme"
        icon.name: "palette"
        text: qsTrId("theme")
        onClicked: popups.openThemes(theme)
    }
}
