import QtQuick
import QtQuick.Layouts
import Tarsil.Announcements
import Tarsil.Dashboard
import Tarsil.Widgets

// The dashboard of a wide window: the connection over the map, below it what it brings.
ScrollArea {
    id: root

    required property DashboardControllers controllers
    readonly property DashboardController dashboard: controllers.dashboard
    readonly property real grown: Math.max(1, Theme.scale)
    readonly property int columns: width - 96 >= 880 * grown + 30 ? 4
        : width - 96 >= 440 * grown + 10 ? 2 : 1

    // The connection takes the height that is left. Where the last row doesn't fit, it begins below the window's edge.
    readonly property real least: newsHeight + 400 * grown + card.height
    readonly property real newsHeight: news.isShown ? news.y + news.height : 0
    readonly property real footHeight: foot.implicitHeight + 24
    readonly property real connectionHeight: height - footHeight >= least ? height - footHeight
        : Math.max(least, height)

    objectName: "tarsil-desktop-dashboard-scroll"
    clip: true
    contentHeight: connectionHeight + footHeight

    WorldMap {
        width: parent.width
        height: root.contentHeight
        map: root.controllers.map
        horizon: card.y
        cards: Qt.rect(column.x, column.y, column.width, column.height)
        footHeight: root.footHeight
        powerEnd: power.x + 1.12 * power.size
        newsHeight: root.newsHeight
    }

    MarqueeBar {
        id: news

        x: 30
        y: 12
        width: root.width - 60
        messages: root.controllers.accountCentre.announcements.messages
        next: power
    }

    PowerButton {
        id: power

        // With what stands below it, it has its place in the middle. Its rings need an eighth of it on both sides.
        readonly property real room: card.y - 16 - column.implicitHeight - root.newsHeight
        readonly property real gap: Math.min(32, (room - size) / 2)

        anchors.horizontalCenter: parent.horizontalCenter
        y: root.newsHeight + Math.min((room - size) / 2, Math.max((room - size - gap) / 2, 0.12 * size + 4))
        size: Math.min(148, (room - 24) / 1.24)
        dashboard: root.dashboard
        focus: true
    }

    ColumnLayout {
        id: column

        anchors.horizontalCenter: parent.horizontalCenter
        y: power.y + power.size + power.gap
        width: Math.min(420 * root.grown, root.width - 60)
        spacing: 9

        ConnectionState {
            Layout.fillWidth: true
            Layout.bottomMargin: 3
            dashboard: root.dashboard
        }

        CurrentNodeCard {
            objectName: "tarsil-desktop-node-entry"
            Layout.fillWidth: true
            dashboard: root.dashboard
        }

        OutboundModeSwitch {
            Layout.alignment: Qt.AlignHCenter
            Layout.maximumWidth: column.width
            modes: root.controllers.modes
            globalName: "tarsil-desktop-global-mode"
        }
    }

    ConnectionStatusCard {
        id: card

        x: 30
        y: root.connectionHeight - 24 - height
        width: root.width - 60
        height: implicitHeight
        columns: root.columns
        controllers: root.controllers
    }

    GridLayout {
        id: foot

        x: 30
        y: root.connectionHeight
        width: root.width - 60
        columns: root.columns > 1 ? 2 : 1
        columnSpacing: Theme.rowGap
        rowSpacing: Theme.rowGap

        CoreStatusCard { core: root.controllers.core }
        MemoryCard { core: root.controllers.core }
    }
}
