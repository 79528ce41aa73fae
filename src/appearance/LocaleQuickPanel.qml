import Tarsil.Appearance
import Tarsil.Widgets

// The languages to choose from, each by its own name.
ChoiceRows {
    id: root

    required property AppearanceController appearance

    objectName: "locale-quick-panel"
    // The empty code is the system's language.
    options: [
        { value: "", text: qsTrId("defaultText"), name: "locale-default" },
        ...Object.entries(appearance.languages).map(([code, name]) => ({ value: code, text: name, name: "locale-" + code }))
    ]
    value: appearance.locale
    // A popup around it closes first.
    onChosen: value => Qt.callLater(appearance.setLocale, value)
}
