import QtQuick
import Tarsil.Widgets

// A button beside a title. Where it would push the title away it shows only its glyph, and its words as a hint.
OutlinedButton {
    id: control

    required property bool tight

    implicitWidth: tight ? implicitHeight : implicitContentWidth + leftPadding + rightPadding
    horizontalPadding: tight ? 10 : 20
    label: tight ? "" : text
    fill: tight ? Theme.secondaryContainer : "transparent"
    outline: tight ? "transparent" : Theme.line
    // Assistive tools don't tell of its ring.
    Accessible.name: busy ? qsTrId("loading") : text

    HoverHint {
        text: control.text
        wanted: control.tight && (control.hovered || KeyboardUse.current && control.visualFocus)
    }
}
