import QtQuick
import QtQuick.Layouts

// Items under each other that scroll when they don't fit. It wants to be as high as they are.
ScrollArea {
    id: root

    required property var items
    property int spacing: 0

    implicitHeight: column.implicitHeight
    contentHeight: column.implicitHeight
    clip: contentHeight > height

    ColumnLayout {
        id: column

        width: root.width
        spacing: root.spacing
        children: root.items
    }
}
