import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// A ground in the checkout for what belongs together.
Rectangle {
    id: root

    default property alias content: column.data
    property alias spacing: column.spacing
    property int margin: 18

    implicitWidth: column.implicitWidth + 2 * margin
    implicitHeight: column.implicitHeight + 36
    radius: Theme.panelRadius
    color: Theme.dark ? Theme.surfaceContainerHigh : Theme.tile

    ColumnLayout {
        id: column

        x: root.margin
        y: 18
        width: parent.width - 2 * x
        spacing: 12
    }
}
