import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// A panel with a list that can be loaded anew, and what stands in its place while there is none.
Panel {
    id: root

    default property alias list: slot.data
    required property string title
    property string count
    property bool loading: false
    property bool failed: false
    property bool empty: false
    property string failure
    property string nothing
    property string nothingIcon
    property string refreshName

    signal refresh

    spacing: Theme.panelGap

    // No row of a layout: these miss a width that changes while they give out their own.
    Item {
        id: head

        readonly property real room: width - button.width - Theme.rowGap
        readonly property real natural: TextWidth.of(root.title, heading.full)
        // Else the count stands below the title.
        readonly property bool isOneLine: !badge.visible || natural + Theme.rowGap + badge.width <= room
        readonly property real textHeight: isOneLine ? heading.height : heading.height + 4 + badge.height

        Layout.fillWidth: true
        implicitHeight: Math.max(textHeight, button.height)

        UnbrokenText {
            id: heading

            y: (head.height - head.textHeight) / 2
            width: head.room
            text: root.title
            full: Theme.panelTitle
            Accessible.role: Accessible.Heading
        }

        StatusBadge {
            id: badge

            x: head.isOneLine ? head.natural + Theme.rowGap : 0
            y: heading.y + (head.isOneLine ? (heading.height - height) / 2 : heading.height + 4)
            visible: root.count !== ""
            text: root.count
            accent: Theme.onSurfaceVariant
        }

        TightButton {
            id: button

            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            objectName: root.refreshName
            tight: root.width < 540 * Theme.scale
            busy: root.loading && !root.empty
            icon.name: "refresh"
            text: qsTrId("refreshData")
            onClicked: root.refresh()
        }
    }

    StatusView {
        Layout.fillWidth: true
        visible: root.failed || root.empty
        implicitHeight: 280 * Theme.scale
        busy: root.loading
        icon: root.failed ? "cloud_off" : root.nothingIcon
        text: busy ? "" : root.failed ? root.failure : root.nothing
        action: root.failed && !busy ? qsTrId("retry") : ""
        actionIcon: "refresh"
        actionName: root.refreshName + "-retry"
        next: button
        onTriggered: root.refresh()
    }

    ColumnLayout {
        id: slot

        visible: !root.failed && !root.empty
        spacing: Theme.panelGap
    }
}
