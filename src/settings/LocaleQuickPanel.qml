import Tarsil.Settings
import Tarsil.Widgets

// The languages to choose from, each by its own name.
ChoiceRows {
    id: root

    required property AppearanceController appearance

    objectName: "locale-quick-panel"
    // The empty code is the system's language.
    options: [
        { value: "", text: qsTrId("defaultText"), name: "locale-default" },
        { value: "en", text: "English", name: "locale-en" },
        { value: "ja", text: "日本語", name: "locale-ja" },
        { value: "ru", text: "Русский", name: "locale-ru" },
        { value: "zh_CN", text: "中文简体", name: "locale-zh_CN" }
    ]
    value: appearance.locale
    // A popup around it closes first.
    onChosen: value => Qt.callLater(appearance.setLocale, value)
}
