// A row that switches something, in a list from edge to edge.
SettingsListItem {
    switchable: true
}
