import QtQuick
import Tarsil.Widgets

// A text that becomes smaller where its longest word would be torn: sums, dates, codes, titles.
AppText {
    id: root

    // Its font where there is room.
    required property font full
    // What it may take, where its own width follows the text.
    property real room: width
    // Chinese and Japanese have no spaces; what is longer may be broken anywhere.
    readonly property real longestWord: TextWidth.of(text.replace(/ /g, "\n").replace(/[\u3040-\u9fff]{6}/g, "$&\n"), full)

    font: Theme.applicationFont && Qt.font({
        pixelSize: Math.max(9, Math.floor(full.pixelSize * Math.min(1, room > 0 ? room / longestWord : 1))),
        weight: full.weight,
        letterSpacing: full.letterSpacing
    })
    wrapMode: Text.WordWrap
}
