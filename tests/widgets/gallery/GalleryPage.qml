import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// One family of controls: panels with a Specimen for each.
ScrollArea {
    id: page

    default property alias panels: grid.data
    readonly property bool compact: width < 700

    contentHeight: grid.height + 56

    GridLayout {
        id: grid

        x: page.compact ? 14 : 28
        y: 20
        width: page.width - 2 * x
        columns: page.compact ? 1 : 2
        rowSpacing: Theme.panelGap
        columnSpacing: Theme.panelGap
    }
}
