import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// A line of a small table without a frame: one item for each column.
Item {
    id: root

    default property alias cells: cells.data
    property alias shares: cells.shares
    property alias toRight: cells.toRight
    // The names of the columns.
    property var titles: []
    property bool last: false

    Layout.fillWidth: true
    implicitHeight: titles.length ? 34 * Theme.scale : Math.max(52 * Theme.scale, cells.implicitHeight + 12)

    Divider {
        anchors.bottom: parent.bottom
        width: parent.width
        visible: !root.last
    }

    Rectangle {
        anchors.fill: parent
        anchors.leftMargin: -6
        anchors.rightMargin: -6
        radius: Theme.radius
        color: "transparent"

        FocusRing {
            control: root
            inside: true
        }
    }

    TableCells {
        id: cells

        anchors.fill: parent
        spacing: 12

        Repeater {
            model: root.titles

            UnbrokenText {
                required property string modelData

                text: modelData
                full: Theme.textFont(12, 600)
                color: Theme.onSurfaceVariant
            }
        }
    }
}
