// A row in a panel that leads somewhere.
SettingsListItem {
    id: control

    padding: 10
    leftPadding: 10
    ground: Theme.tile
    titleFont: Theme.rowTitle

    AppIcon { name: "chevron_right" }
}
