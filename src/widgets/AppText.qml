import QtQuick

// Text as it stands: what comes from outside is never taken for HTML. It wraps, and ends in an ellipsis where lines or
// height are limited.
Text {
    color: Theme.onSurface
    font: Theme.bodyMedium
    textFormat: Text.PlainText
    wrapMode: maximumLineCount === 1 ? Text.NoWrap : Text.Wrap
    elide: Text.ElideRight
    // A line that shrinks keeps its height.
    verticalAlignment: fontSizeMode === Text.HorizontalFit ? Text.AlignVCenter : Text.AlignTop
    Accessible.role: Accessible.StaticText
    Accessible.name: text
    Accessible.ignored: text === ""
}
