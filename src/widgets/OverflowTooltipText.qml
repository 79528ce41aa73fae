import QtQuick

// A text that shows its whole wording beside it where it doesn't fit.
AppText {
    id: root

    maximumLineCount: 1

    HoverHandler { id: pointer }

    HoverHint {
        text: root.text
        wanted: root.truncated && pointer.hovered
    }
}
