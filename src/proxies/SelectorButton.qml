import QtQuick
import Tarsil.Widgets

// An action of the selector. A small one shows its icon alone, and its text as a hint.
TextButton {
    id: control

    property bool small: false

    implicitWidth: small ? implicitHeight : implicitContentWidth + leftPadding + rightPadding
    horizontalPadding: small ? 10 : 18
    label: small ? "" : text

    HoverHint {
        text: control.text
        wanted: control.small && control.hovered
    }
}
