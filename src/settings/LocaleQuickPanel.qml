pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Settings

// The languages to choose from, each by its own name.
ColumnLayout {
    id: root

    required property AppearanceController appearance

    // Before the language changes, so that a popup around the panel can close first.
    signal chosen

    objectName: "locale-quick-panel"
    spacing: 0

    Repeater {
        // The empty code is the system's language.
        model: [
            { code: "", name: "" },
            { code: "en", name: "English" },
            { code: "ja", name: "日本語" },
            { code: "ru", name: "Русский" },
            { code: "zh_CN", name: "中文简体" }
        ]

        ChoiceRow {
            required property var modelData

            objectName: "locale-" + (modelData.code || "default")
            text: modelData.name || qsTrId("defaultText")
            selected: root.appearance.locale === modelData.code
            onClicked: {
                root.chosen()
                root.appearance.setLocale(modelData.code)
            }
        }
    }
}
