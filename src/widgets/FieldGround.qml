import QtQuick

// The frame of a text field, its label above it, and what is wrong below. The field leaves room by its insets.
Rectangle {
    id: root

    required property Item field
    required property string label
    required property string error
    readonly property real labelHeight: label ? labelText.height + 6 : 0
    readonly property real errorHeight: error ? errorText.height + 4 : 0

    color: "transparent"
    border.width: field.activeFocus || error ? 2 : 1
    border.color: error ? Theme.error : field.activeFocus ? Theme.primary : Theme.outline

    AppText {
        id: labelText

        anchors.bottom: parent.top
        anchors.bottomMargin: 6
        width: parent.width
        visible: text !== ""
        text: root.label
        font: Theme.textFont(13, 600)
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
