pragma ComponentBehavior: Bound

import QtQuick
import Tarsil.Appearance
import Tarsil.Widgets

// The panels for language and theme, below whichever button opens them.
QtObject {
    id: root

    required property AppearanceController appearance

    function openLanguages(opener: Item) {
        (languages.createObject(opener, { opener: opener }) as AnchoredPopup).open()
    }
    function openThemes(opener: Item) {
        (themes.createObject(opener, { opener: opener }) as AnchoredPopup).open()
    }

    readonly property Component languages: AnchoredPopup {
        id: languagePanel

        panelWidth: 252
        maximumHeight: 520
        onClosed: destroy()

        LocaleQuickPanel {
            appearance: root.appearance
            onChosen: languagePanel.close()
        }
    }

    readonly property Component themes: AnchoredPopup {
        panelWidth: 340
        maximumHeight: 500
        onClosed: destroy()

        ThemeQuickPanel { appearance: root.appearance }
    }
}
