pragma Singleton

import QtQuick
import Tarsil.Widgets

// How everything looks: colours (from ThemeColors), type, sizes and times. `app` sets seed, variant, dark, pureBlack,
// textScale and applicationFont.
ThemeColors {
    id: theme

    property real textScale: 1
    readonly property real scale: Math.min(1.4, Math.max(0.8, textScale))
    // It changes with the language. Qt.font starts from it by itself, but doesn't tell its bindings of a change.
    property font applicationFont

    // Type. Sizes that have no name here: Theme.textFont(24, 800).
    readonly property font bodySmall: textFont(12, 400)
    readonly property font bodyMedium: textFont(14, 400)
    readonly property font bodyLarge: textFont(16, 400)
    readonly property font titleMedium: textFont(16, 500)
    readonly property font titleLarge: textFont(22, 400)
    readonly property font pageTitle: textFont(32, 900)
    readonly property font pageTitleCompact: textFont(29, 900)
    readonly property font pageSubtitle: textFont(14, 600)
    readonly property font barTitle: textFont(22, 800)
    readonly property font panelTitle: textFont(18, 800)
    readonly property font rowTitle: textFont(15, 700)
    readonly property font description: textFont(13, 400)
    readonly property font button: textFont(14, 600)
    readonly property font badge: textFont(12, 700)

    // Corners
    readonly property int fieldRadius: 4
    readonly property int radius: 14
    readonly property int panelRadius: 20
    readonly property int groupRadius: 24
    readonly property int overlayRadius: 28

    // Distances
    readonly property int gap: 8
    readonly property int rowGap: 12
    readonly property int panelGap: 18
    readonly property int panelMargin: 24

    // Heights of what is pressed
    readonly property int buttonHeight: 40
    readonly property int mainButtonHeight: 52
    readonly property int rowHeight: 54
    readonly property int pickerHeight: 68

    readonly property real disabledOpacity: 0.55
    // Of texts with several lines: 1.5 of their size, whatever height the language's font has by itself.
    readonly property real lineHeight: 150 / sampleLine.implicitHeight
    // The room that this adds below a line, as a part of the text's size.
    readonly property real lineGap: 1.5 - sampleLine.implicitHeight / 100
    readonly property Text sampleLine: Text { text: qsTrId("confirm"); font: theme.fontOf(100, 400) }
    readonly property real panelShadowOpacity: dark ? 0.28 : 0.075
    readonly property real shadowOpacity: dark ? 0.28 : 0.12

    // Times in milliseconds: for a change in place, for dialogs, popups, and what moves, comes or goes.
    readonly property int changeTime: 200
    readonly property int dialogTime: 150
    readonly property int popupTime: 180
    readonly property int moveTime: 300

    // Curves, for easing.bezierCurve.
    readonly property var entranceCurve: [0.42, 0, 0.58, 1, 1, 1]
    readonly property var growthCurve: [0, 0, 0.2, 1, 1, 1]
    readonly property var showCurve: [0, 0, 0, 1, 1, 1]
    readonly property var hideCurve: [0.3, 0, 1, 1, 1, 1]
    readonly property var scrollCurve: [0, 0, 0.58, 1, 1, 1]
    readonly property var popInCurve: [0.175, 0.885, 0.32, 1.275, 1, 1]
    readonly property var popOutCurve: [0.6, -0.28, 0.735, 0.045, 1, 1]

    // Off while nobody sees the window: animations that repeat stop then.
    property bool animated: true

    // Windows up to this width show the compact layout.
    readonly property int compactWidth: 600
    // From this width on popups are anchored; at 600 itself both hold.
    readonly property int anchorWidth: 600

    readonly property string iconFont: icons.name
    property FontLoader icons: FontLoader { source: "MaterialIcons-Regular.ttf" }

    function textFont(size: int, weight: int): font {
        return fontOf(size * theme.scale, weight)
    }

    // For addresses, codes and what programs print. A Mac has no font of the usual name.
    function codeFont(size: int): font {
        const family = Qt.platform.os === "osx" ? "Menlo" : "monospace"
        return Qt.font({ family: family, pixelSize: Math.round(size * theme.scale) })
    }

    // For what has no room to follow the text scale whole.
    function steadyFont(size: int, weight: int): font {
        return fontOf(scaleByAppTextScale(size), weight)
    }

    // For what has none to follow it at all.
    function fontOf(size: real, weight: int): font {
        return applicationFont && Qt.font({ pixelSize: Math.round(size), weight: weight })
    }

    // Sizes that follow the text, but only half as far: in both directions, or only downwards.
    function scaleByAppTextScale(size: real): real {
        return size * (1 + (theme.scale - 1) / 2)
    }
    function shrinkForSmallTextScale(size: real): real {
        return Math.min(size, scaleByAppTextScale(size))
    }

    // Between a page's edge and what stands on it.
    function pageSide(width: real): real {
        return Math.max(width < 700 ? 14 : 28, (width - 1560) / 2)
    }

    // How strongly a control is drawn. Inside one that is disabled itself, it isn't faded again.
    function presenceOf(control: Item): real {
        if (control.enabled) return 1
        for (let around = control.parent; around && !around.enabled; around = around.parent)
            if (around.opacity === disabledOpacity) return 1
        return disabledOpacity
    }

    // A colour with a meaning, or one that tells things apart, as the colour of small text.
    function legible(accent: color): color {
        return Qt.tint(accent, Qt.alpha(theme.onSurface, 0.4))
    }

    // For large text, which can be paler.
    function legibleLarge(accent: color): color {
        return dark ? accent : Qt.tint(accent, Qt.alpha(theme.onSurface, 0.25))
    }

    // The same as the ground behind its icon.
    function faint(accent: color): color {
        return Qt.alpha(accent, 0.13)
    }
}
