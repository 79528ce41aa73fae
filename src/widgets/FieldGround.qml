import QtQuick

// The frame of a field, its label above it, and what is wrong below. The field leaves room by its insets.
Rectangle {
    id: root

    required property Item field
    required property string label
    required property string error
    property bool refused: false
    property font labelFont: Theme.textFont(13, 600)
    property bool framed: true
    // As pasted text often has at its ends: nobody sees it, and no address or password fits with it.
    readonly property var unseen: /[\u200b\u200e\u200f\u2028-\u202e\u2060-\u206f\ufeff]/
    readonly property real labelHeight: label ? labelText.height + 6 : 0
    readonly property real errorHeight: error ? errorText.height + 4 : 0
    // Of the frame, and of the glyph in it.
    readonly property color ink: error || refused ? Theme.error : field.activeFocus ? Theme.primary : Theme.outline

    color: "transparent"
    // Of several wrong fields the one that the keyboard is in stands out.
    border.width: field.activeFocus ? 2 : framed || error || refused ? 1 : 0
    border.color: ink

    AppText {
        id: labelText

        anchors.bottom: parent.top
        anchors.bottomMargin: 6
        width: parent.width
        visible: text !== ""
        text: root.label
        font: root.labelFont
        color: Theme.onSurfaceVariant
        Accessible.ignored: true
    }

    AppText {
        id: errorText

        anchors.top: parent.bottom
        anchors.topMargin: 4
        x: 4
        width: parent.width - 8
        visible: text !== ""
        text: root.error
        font: Theme.bodySmall
        color: Theme.error
        Accessible.role: Accessible.AlertMessage
    }
}
