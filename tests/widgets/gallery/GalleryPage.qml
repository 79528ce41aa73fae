import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// One family of controls: panels with a Specimen for each.
ScrollPage {
    id: page

    default property alias panels: grid.data

    GridLayout {
        id: grid

        columns: page.narrow ? 1 : 2
        rowSpacing: Theme.panelGap
        columnSpacing: Theme.panelGap
    }
}
