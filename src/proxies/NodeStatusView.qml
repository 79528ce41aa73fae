import QtQuick
import QtQuick.Layouts
import Tarsil.Proxies
import Tarsil.Widgets

// The page of nodes: a map of them, and below or beside it their list.
FocusScope {
    id: root

    required property NodeStatusController status
    readonly property bool narrow: width < 640
    readonly property int side: Theme.pageSide(width)
    readonly property int foot: narrow ? 14 : 28
    // Where a low window leaves less for the nodes, the page scrolls.
    readonly property real room: Math.max(240 * Math.max(1, Theme.scale), height - body.y - foot)
    readonly property real mapHeight: Math.max(184, Math.min(300, 0.42 * room))

    component Ornament: AppIcon {
        color: Theme.primary
        opacity: 0.05
    }

    ScrollArea {
        anchors.fill: parent
        clip: contentHeight > height
        contentHeight: body.y + body.height + root.foot

        Ornament {
            x: root.width - (root.narrow ? 190 : 274)
            name: "shield"
            size: root.narrow ? 84 : 104
        }

        Ornament {
            x: root.width - (root.narrow ? 96 : 146)
            y: root.narrow ? -4 : -6
            name: "wifi"
            size: root.narrow ? 92 : 116
        }

        Column {
            id: head

            x: root.side
            y: root.narrow ? 12 : 20
            width: parent.width - 2 * x
            spacing: root.narrow ? 2 : 4

            UnbrokenText {
                width: parent.width
                text: qsTrId("nodeStatus")
                full: root.narrow ? Theme.pageTitleCompact : Theme.pageTitle
                Accessible.role: Accessible.Heading
            }

            AppText {
                width: parent.width
                text: qsTrId("nodeStatusSubtitle")
                font: root.narrow ? Theme.textFont(13, 500) : Theme.pageSubtitle
                color: Theme.onSurfaceVariant
            }
        }

        GridLayout {
            id: body

            x: root.side
            y: head.y + head.height + (root.narrow ? 12 : 18)
            width: parent.width - 2 * x
            height: root.room
            columns: root.narrow ? 1 : 2
            columnSpacing: Theme.panelGap
            rowSpacing: 16

            NodeDistributionPanel {
                Layout.preferredWidth: 36
                Layout.fillHeight: !root.narrow
                Layout.preferredHeight: root.mapHeight
                // The nodes come first.
                visible: !root.narrow || root.room - root.mapHeight - 16 >= 240
                status: root.status
                narrow: root.narrow
            }

            PreferredNodesPanel {
                Layout.preferredWidth: 64
                Layout.fillHeight: true
                status: root.status
                narrow: root.narrow
            }
        }
    }
}
