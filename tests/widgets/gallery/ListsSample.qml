pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

GalleryPage {
    id: page

    Panel {
        Layout.columnSpan: page.narrow ? 1 : 2

        Specimen {
            name: "DataTable"
            use: "Rows whose cells stand below each other; where they don't fit, cards."

            DataTable {
                objectName: "table"
                Layout.fillWidth: true
                columns: [
                    { title: qsTrId("orderNumber"), share: 24 },
                    { title: qsTrId("createdAt"), share: 18 },
                    { title: qsTrId("orderAmount"), share: 12, toRight: true },
                    { title: qsTrId("status"), share: 14 },
                    { title: qsTrId("actions"), share: 20 }
                ]
                model: ["TS20260112093015", "TS20260111184422", "TS20260109120003"]

                row: TableRow {
                    id: order

                    required property string modelData

                    AppText { text: order.modelData; font: Theme.textFont(13, 600) }
                    AppText { text: "2026-01-12 09:30"; color: Theme.onSurfaceVariant }
                    AppText { text: "¥68.00"; font: Theme.textFont(14, 800) }
                    StatusBadge { text: qsTrId("connected"); accent: Theme.good }
                    TextButton { text: qsTrId("viewOrderDetails"); icon.name: "visibility"; flush: true }
                }
                card: Rectangle {
                    id: card

                    required property string modelData

                    width: ListView.view.width
                    height: number.height + 28
                    radius: Theme.radius
                    color: Theme.tile

                    AppText { id: number; x: 14; y: 14; width: parent.width - 28; text: card.modelData }
                }
            }

            Pager {
                current: 2
                count: 7
                onChosen: page => current = page
            }
        }
    }

    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "ReorderList"
            use: "A list whose rows are moved by their handles."

            ReorderList {
                id: rules

                objectName: "rules"
                Layout.fillWidth: true
                implicitHeight: 260
                spacing: 8
                model: ListModel {
                    Component.onCompleted: { for (let i = 1; i < 10; ++i) append({ name: "Rule " + i }) }
                }
                onMoved: (from, to) => model.move(from, to, 1)
                delegate: ReorderRow {
                    id: row

                    required property string name

                    Rectangle {
                        width: parent.width
                        height: 54
                        radius: Theme.radius
                        color: Theme.tile

                        ReorderHandle { objectName: "handle-" + row.index; x: 8; y: 9; row: row }
                        AppText { x: 56; anchors.verticalCenter: parent.verticalCenter; text: row.name }
                    }
                }
            }
        }
    }

    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "EdgeFades"
            use: "Where a list goes on, it fades instead of being cut."

            Item {
                Layout.fillWidth: true
                implicitHeight: 260

                ListView {
                    id: nodes

                    anchors.fill: parent
                    clip: true
                    model: ["🇭🇰 Hong Kong", "🇯🇵 Japan", "🇸🇬 Singapore", "🇩🇪 Germany", "🇺🇸 United States", "🇬🇧 Britain"]
                    delegate: Item {
                        id: node

                        required property string modelData
                        required property int index

                        width: ListView.view.width
                        height: 54

                        AppText { anchors.verticalCenter: parent.verticalCenter; text: node.modelData }
                        FigureText {
                            anchors.right: parent.right
                            anchors.rightMargin: 14
                            anchors.verticalCenter: parent.verticalCenter
                            text: "Latency " + (28 + 61 * node.index) + " ms"
                        }
                    }
                }

                EdgeFades { target: nodes; ground: Theme.panel }
            }
        }
    }
}
