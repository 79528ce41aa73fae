import QtQuick
import QtQuick.Layouts
import Tarsil.Commerce
import Tarsil.Widgets

// An order, for narrow windows.
Rectangle {
    id: root

    required property var order
    required property OrderCentreController orders

    component Fact: Column {
        id: fact

        required property string label
        required property string value
        property color ink: Theme.onSurface

        Layout.fillWidth: true
        Layout.preferredWidth: 1
        Layout.alignment: Qt.AlignTop
        spacing: 2

        UnbrokenText {
            width: parent.width
            text: fact.label
            full: Theme.bodySmall
            color: Theme.onSurfaceVariant
        }

        UnbrokenText {
            width: parent.width
            text: fact.value
            full: Theme.textFont(14, 800)
            color: fact.ink
        }
    }

    component Action: OrderButton {
        required property bool even

        Layout.fillWidth: true
        Layout.fillHeight: true
        Layout.preferredWidth: even ? 1 : implicitWidth
        horizontalPadding: 10
        outline: Theme.line
    }

    objectName: "order-card-" + order.number
    width: ListView.view?.width ?? 0
    height: column.implicitHeight + 28
    radius: Theme.radius
    color: Theme.tile

    ColumnLayout {
        id: column

        x: 14
        y: 14
        width: parent.width - 28
        spacing: Theme.rowGap

        Column {
            Layout.fillWidth: true
            spacing: 2

            RowLayout {
                width: parent.width
                spacing: 10

                AppText {
                    Layout.fillWidth: true
                    text: root.order.title
                    font: Theme.textFont(16, 900)
                    maximumLineCount: 2
                }

                OrderStatusBadge {
                    Layout.alignment: Qt.AlignTop
                    status: root.order.status
                    text: root.order.statusText
                }
            }

            UnbrokenText {
                width: parent.width
                text: root.order.number
                full: Theme.bodySmall
                color: Theme.onSurfaceVariant
            }
        }

        RowLayout {
            spacing: 10

            Fact {
                label: qsTrId("createdAt")
                value: root.order.created
            }

            Fact {
                label: qsTrId("orderPeriod")
                value: root.order.period
            }

            Fact {
                label: qsTrId("orderAmount")
                value: root.order.amount
                ink: Theme.dark ? "#FF8E86" : "#F04438"
            }
        }

        GridLayout {
            id: actions

            // Where half the width is too little for one of them, each gets what its words need.
            readonly property bool areEven: 2 * Math.max(detail.implicitWidth, cancel.implicitWidth) + columnSpacing <= width

            columns: detail.implicitWidth + cancel.implicitWidth + columnSpacing <= width ? 2 : 1
            columnSpacing: Theme.gap
            rowSpacing: Theme.gap

            Action {
                id: detail

                even: actions.areEven
                order: root.order
                orders: root.orders
            }

            Action {
                id: cancel

                even: actions.areEven
                order: root.order
                orders: root.orders
                cancels: true
            }
        }
    }
}
