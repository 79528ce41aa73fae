// A row that leads somewhere or does something, in a list from edge to edge.
ListRow {
    iconSize: 42
    accent: Theme.primary
    badged: true
}
