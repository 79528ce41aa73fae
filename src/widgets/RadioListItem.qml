import QtQuick

// One of several options under each other.
ListRow {
    id: control

    leftPadding: 12 + 20 + 12
    titleFont: Theme.bodyLarge
    ink: Theme.onSurface
    Accessible.role: Accessible.RadioButton
    Accessible.checked: selected

    data: RadioMark {
        x: 12
        anchors.verticalCenter: parent.verticalCenter
        checked: control.selected
    }
}
