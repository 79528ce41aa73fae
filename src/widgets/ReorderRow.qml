import QtQuick

// A row of ReorderList, as high as its first item. What stands in it moves, while the row keeps its place.
Item {
    id: root

    default property alias content: tile.data
    required property int index
    readonly property ReorderList list: ListView.view as ReorderList
    readonly property bool held: list !== null && list.held === index
    // Makes room for the one that is moved.
    readonly property real shift: {
        if (!list || list.held < 0) return 0
        if (index > list.held && index <= list.target) return -list.heldHeight
        if (index < list.held && index >= list.target) return list.heldHeight
        return 0
    }

    width: list?.width ?? 0
    height: tile.children[0]?.height ?? 0
    z: held ? 1 : 0

    Item {
        id: tile

        y: root.held ? root.list.offset : root.shift
        width: parent.width
        height: parent.height
        scale: root.held ? 1.02 : 1

        Behavior on y {
            enabled: !root.held && root.list !== null && root.list.held >= 0
            NumberAnimation { duration: Theme.changeTime; easing.type: Easing.OutCubic }
        }
        Behavior on scale { NumberAnimation { duration: Theme.changeTime } }
    }
}
