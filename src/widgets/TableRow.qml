import QtQuick
import Tarsil.Widgets

// A row of DataTable: one item for each column.
Item {
    id: root

    default property alias cells: cells.data
    readonly property DataTable table: ListView.view?.parent as DataTable

    width: ListView.view?.width ?? 0
    height: Math.max(54 * Theme.scale, cells.implicitHeight + 20)

    Divider {
        width: parent.width
    }

    TableCells {
        id: cells

        x: 18
        width: parent.width - 36
        height: parent.height
        shares: root.table?.shares ?? []
        toRight: root.table?.toRight ?? []
    }
}
