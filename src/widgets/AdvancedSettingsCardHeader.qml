import QtQuick.Layouts

// The head of a panel: what it is about, and perhaps an action.
AdvancedSettingsControlRow {
    iconSize: 48
    titleFont: Theme.panelTitle
    Layout.bottomMargin: 6
}
