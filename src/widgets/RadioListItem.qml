import QtQuick

// One of several options under each other.
ListRow {
    id: control

    horizontalPadding: Theme.gap
    leftPadding: Theme.gap + 20 + Theme.rowGap
    titleFont: Theme.bodyLarge
    ink: Theme.onSurface
    role: Accessible.RadioButton
    isOn: selected

    data: RadioMark {
        x: Theme.gap
        anchors.verticalCenter: parent.verticalCenter
        selected: control.selected
    }
}
