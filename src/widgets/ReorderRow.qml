import QtQuick
import Tarsil.Widgets

// A row of ReorderList, as high as its first item. What stands in it moves, while the row keeps its place.
Item {
    id: root

    default property alias content: body.data
    property int radius: Theme.radius
    required property int index
    readonly property ReorderList list: ListView.view as ReorderList
    // A row that waits to be used again has the index -1.
    readonly property bool held: list !== null && index >= 0 && list.held === index
    // Makes room for the one that is moved.
    readonly property real shift: {
        if (!list || list.held < 0) return 0
        if (index > list.held && index <= list.target) return -list.heldHeight
        if (index < list.held && index >= list.target) return list.heldHeight
        return 0
    }

    width: list?.width ?? 0
    height: body.children[0]?.height ?? 0
    onIndexChanged: {
        list?.sortSoon()
        // The user moves it by the arrow keys.
        if (index >= 0 && list?.usedRow() === root) Qt.callLater(list.reveal) // qmllint disable
    }
    onListChanged: list?.sortSoon()
    Component.onDestruction: if (held) list.forget()

    Item {
        id: tile

        // The list hides rows that have been scrolled away, also those whose tile the user still holds.
        parent: root.held ? root.list : root
        x: root.list?.reach ?? 0
        y: root.held ? root.y + root.list.offset - root.list.contentY : root.shift
        width: root.width - 2 * x
        height: root.height
        scale: root.held ? 1.02 : 1

        SoftShadow {
            anchors.fill: parent
            radius: root.radius
            elevation: 8
            opacity: root.held ? Theme.shadowOpacity : 0
            visible: opacity > 0

            Behavior on opacity { NumberAnimation { duration: Theme.changeTime } }
        }

        Item {
            id: body

            anchors.fill: parent
        }

        Behavior on y {
            enabled: !root.held && root.list !== null && root.list.held >= 0
            NumberAnimation { duration: Theme.changeTime; easing.type: Easing.OutCubic }
        }
        Behavior on scale { NumberAnimation { duration: Theme.changeTime } }
    }
}
