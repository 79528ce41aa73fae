import QtQuick

// A text that can be marked and copied.
TextEdit {
    id: root

    color: Theme.onSurface
    font: Theme.bodyMedium
    textFormat: TextEdit.PlainText
    wrapMode: TextEdit.Wrap
    readOnly: true
    selectByMouse: true
    activeFocusOnPress: true
    selectionColor: Theme.primary
    selectedTextColor: Theme.onPrimary
    Accessible.role: Accessible.StaticText
    Accessible.name: text

    TextMenu { field: root }
}
