import QtQuick
import QtQuick.Layouts
import Tarsil.Support
import Tarsil.Widgets

// What was asked of support, and what became of it. The list takes what the card has left of its height.
Panel {
    id: root

    required property TicketSyncController tickets
    property bool narrow: false

    objectName: "ticket-card"
    stretched: true
    spacing: 0
    onAvailableWidthChanged: arranged.restart()

    // A row that is just being arranged wouldn't hear that its button gets another width.
    Timer {
        id: arranged

        interval: 0
        onTriggered: root.narrow = root.availableWidth < 400 * Theme.scale
    }

    Connections {
        target: root.tickets

        function onStatusChanged() {
            list.positionViewAtBeginning()
        }
        // An answer has moved it to the top.
        function onLeft(id: string) {
            const row = (root.tickets.tickets as NamedRows).indexOf(id)
            if (KeyboardUse.current && row >= 0) list.currentIndex = row
        }
        function onCreated() {
            list.currentIndex = 0
            list.positionViewAtBeginning()
        }
    }

    RowLayout {
        spacing: 4

        SettingsIconBadge {
            Layout.rightMargin: 8
            size: 42
            icon: "support_agent"
            accent: Theme.primary
        }

        UnbrokenText {
            Layout.fillWidth: true
            text: qsTrId("ticketList")
            full: Theme.textFont(18, 900)
            maximumLineCount: 2
            Accessible.role: Accessible.Heading
        }

        TicketRefreshButton {
            id: refresh

            objectName: "ticket-refresh"
            locked: root.tickets.loading
            onClicked: root.tickets.refresh()
        }

        // Where it would push the title away it shows only its glyph.
        TextButton {
            id: create

            objectName: "ticket-create"
            implicitWidth: root.narrow ? implicitHeight : implicitContentWidth + leftPadding + rightPadding
            horizontalPadding: root.narrow ? 10 : 16
            label: root.narrow ? "" : text
            text: qsTrId("ticketNew")
            icon.name: "add"
            ink: root.narrow ? Theme.primary : Theme.onPrimary
            fill: root.narrow ? Theme.secondaryContainer : Theme.primary
            busy: root.tickets.opening
            onClicked: root.tickets.openForm()

            HoverHint {
                text: create.text
                wanted: root.narrow && (create.hovered || KeyboardUse.current && create.visualFocus)
            }
        }
    }

    SegmentedButton {
        objectName: "ticket-status"
        Layout.topMargin: 16
        Layout.fillWidth: true
        options: [
            { value: 0, text: `${qsTrId("ticketOpen")} (${root.tickets.openCount})` },
            { value: 1, text: `${qsTrId("ticketClosed")} (${root.tickets.closedCount})` }
        ]
        value: root.tickets.status
        onChosen: value => root.tickets.status = value
    }

    ProgressLine {
        Layout.topMargin: 10
        Layout.fillWidth: true
        implicitHeight: 2
        opacity: root.tickets.loading ? 1 : 0
    }

    NextStop { next: refresh }

    RowLayout {
        objectName: "ticket-failure"
        Layout.fillWidth: true
        visible: root.tickets.failed
        spacing: Theme.gap

        NewsText {
            Layout.fillWidth: true
            text: qsTrId("ticketLoadFailed")
            color: Theme.error
        }

        TextButton {
            objectName: "ticket-retry"
            text: qsTrId("retry")
            onClicked: root.tickets.refresh()
        }
    }

    Item {
        Layout.fillWidth: true
        Layout.fillHeight: true
        Layout.leftMargin: -Theme.rowGap
        Layout.rightMargin: -Theme.rowGap
        Layout.bottomMargin: Theme.gap - root.bottomPadding
        Layout.minimumHeight: 132
        implicitHeight: 330

        // qmllint disable unqualified
        ScrollList {
            id: list

            objectName: "ticket-list-scroll"
            anchors.fill: parent
            model: root.tickets.tickets

            delegate: TicketRow {
                width: list.width
                onClicked: {
                    list.currentIndex = index
                    root.tickets.openTicket(ticket.id)
                }
            }

            footer: Item {
                width: list.width
                height: root.tickets.hasMore ? more.height + Theme.gap : 0

                TextButton {
                    id: more

                    readonly property bool isLast: !root.tickets.hasMore

                    objectName: "ticket-more"
                    anchors.horizontalCenter: parent.horizontalCenter
                    visible: root.tickets.hasMore
                    locked: root.tickets.loading
                    text: qsTrId("ticketMore")
                    onIsLastChanged: if (isLast && activeFocus) list.currentItem.forceActiveFocus()
                    onClicked: {
                        list.currentIndex = list.count - 1
                        root.tickets.loadMore()
                    }
                    onActiveFocusChanged: if (activeFocus) list.positionViewAtEnd()
                    // From a footer it would pass all rows.
                    Keys.onBacktabPressed: list.currentItem.forceActiveFocus(Qt.BacktabFocusReason)
                }
            }
        }
        // qmllint enable unqualified

        EdgeFades {
            target: list
            ground: Theme.panel
        }

        StatusView {
            anchors.fill: parent
            visible: root.tickets.count === 0 && !root.tickets.failed
            icon: "forum"
            text: root.tickets.loading ? qsTrId("loading") : qsTrId("ticketEmpty")
            news: visible && !root.tickets.loading ? text : ""
        }
    }
}
