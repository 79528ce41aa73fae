import Tarsil.Widgets

// A quick button above the pages.
IconButton {
    property bool compact: false

    implicitWidth: compact ? 38 : 48
    implicitHeight: compact ? 42 : 48
    glyphSize: compact ? 21 : 23
}
