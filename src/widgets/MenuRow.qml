import QtQuick

// A row of a floating list.
ListRow {
    id: control

    // By the keys of a list that keeps the focus itself.
    property bool highlighted: false

    role: Accessible.MenuItem
    isOn: selected || undefined
    minimumHeight: 40
    iconSize: 20
    titleLines: 2
    titleFont: Theme.textFont(14, selected ? 600 : 400)
    ground: highlighted ? Qt.alpha(Theme.onSurface, 0.08) : "transparent"

    AppIcon {
        visible: control.selected
        name: "check"
        color: Theme.primary
    }
}
