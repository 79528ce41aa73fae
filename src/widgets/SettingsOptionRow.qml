// A row of a quick panel: an option that is chosen or not, or a setting with something to show at its end.
ListRow {
    id: control

    flush: true
    minimumHeight: Theme.pickerHeight
    iconSize: 30

    AppIcon {
        visible: control.selected
        name: "check"
        size: 24
        color: Theme.primary
    }
}
