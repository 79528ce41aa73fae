import QtQuick.Layouts

// The head of a panel: what it is about, and perhaps an action.
AdvancedSettingsControlRow {
    badgeSize: 48
    titleFont: Theme.panelTitle
    narrowWidth: 360
    Layout.bottomMargin: 6
}
