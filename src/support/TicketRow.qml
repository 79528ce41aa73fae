import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// A ticket in the list: what it is about, and whose turn it is.
Pressable {
    id: control

    required property var ticket
    required property int index
    readonly property bool isOnly: ListView.view?.count === 1

    objectName: "ticket-" + ticket.id
    implicitHeight: Math.max(66, implicitContentHeight + topPadding + bottomPadding)
    padding: Theme.rowGap
    focusPolicy: Qt.ClickFocus  // the list is one stop of the Tab key
    text: ticket.subject
    Accessible.description: [ticket.details, ticket.unread && qsTrId("ticketUnread"), !isOnly && qsTrId("ticketArrowKeys")]
        .filter(part => part).join(", ")

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        ringInside: true

        Divider {
            x: Theme.rowGap
            width: parent.width - 2 * x
            visible: control.index > 0
            opacity: 0.7
        }
    }

    // qmllint disable deferred-property-id
    contentItem: RowLayout {
        spacing: Theme.gap

        ColumnLayout {
            spacing: 3

            RowLayout {
                spacing: 10

                AppText {
                    Layout.fillWidth: true
                    Layout.maximumWidth: Math.ceil(implicitWidth)
                    text: control.text
                    font: Theme.rowTitle
                    wrapMode: Text.NoWrap
                    Accessible.ignored: true
                }

                Rectangle {
                    objectName: "ticket-unread-" + control.ticket.id
                    visible: control.ticket.unread
                    implicitWidth: 8
                    implicitHeight: 8
                    radius: 4
                    color: Theme.error

                    HoverHandler { id: pointer }

                    HoverHint {
                        text: qsTrId("ticketUnread")
                        wanted: pointer.hovered
                    }
                }
            }

            AppText {
                Layout.fillWidth: true
                text: control.ticket.details
                font: Theme.description
                color: Theme.onSurfaceVariant
                maximumLineCount: 2
                Accessible.ignored: true
            }
        }

        AppIcon { name: "chevron_right" }
    }
    // qmllint enable deferred-property-id
}
