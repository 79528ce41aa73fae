import QtQuick
import QtQuick.Layouts

// Items under each other that scroll when they don't fit. It wants to be as high as they are.
ScrollArea {
    id: root

    default property alias items: column.data
    property alias spacing: column.spacing

    implicitHeight: column.implicitHeight
    contentHeight: column.implicitHeight
    clip: contentHeight > height

    ColumnLayout {
        id: column

        width: root.width
        spacing: 0
    }
}
