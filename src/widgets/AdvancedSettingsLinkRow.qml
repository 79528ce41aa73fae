// A row in a panel that leads somewhere.
ListRow {
    flush: true
    leftInset: -4
    rightPadding: 10
    ground: Theme.tile
    iconSize: 42
    iconRoom: 48
    accent: Theme.primary
    badged: true
    titleFont: Theme.rowTitle

    AppIcon { name: "chevron_right" }
}
