// A setting in a panel, with its switch or its buttons.
ListRow {
    flush: true
    pressable: false
    verticalPadding: 0
    minimumHeight: 44
    iconSize: 44
    iconRoom: 48
    accent: Theme.primary
    badged: true
    titleFont: Theme.rowTitle
}
