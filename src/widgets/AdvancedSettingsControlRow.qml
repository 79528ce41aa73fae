import QtQuick

// A setting in a panel: `switchable: true`, or with its buttons, or `pressable: true` if it leads somewhere itself.
ListRow {
    id: control

    // Parted from the row above it by a line, which begins where the texts do.
    property bool ruled: false

    flush: true
    pressable: switchable
    verticalPadding: 0
    topPadding: ruled ? Theme.rowGap : 0
    topInset: topPadding - 6
    bottomInset: -6
    minimumHeight: 44 + topPadding
    iconSize: 44
    iconRoom: 48
    accent: Theme.primary
    badged: true
    titleFont: Theme.rowTitle

    data: Divider {
        x: control.icon.name ? control.iconRoom + Theme.rowGap : 0
        width: control.width - x
        visible: control.ruled
    }
}
