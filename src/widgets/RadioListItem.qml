import QtQuick

// One of several options under each other.
SettingsListItem {
    id: control

    property bool selected: false

    leftPadding: 12 + 20 + 12
    Accessible.role: Accessible.RadioButton
    Accessible.checked: selected

    data: RadioMark {
        x: 12
        anchors.verticalCenter: parent.verticalCenter
        checked: control.selected
    }
}
