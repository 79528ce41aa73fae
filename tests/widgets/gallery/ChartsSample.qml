import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

GalleryPage {
    id: page

    component Tile: Panel {
        property alias text: title.text

        AppText {
            id: title

            Layout.fillWidth: true
            font: Theme.rowTitle
        }
    }

    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "EditableGrid"
            use: "Tiles that the user moves and removes."

            EditableGrid {
                Layout.fillWidth: true
                Layout.topMargin: 8
                page: page
                tiles: [
                    { text: qsTrId("networkSpeed"), span: 2, view: speed },
                    { text: qsTrId("trafficUsage"), view: traffic },
                    { text: qsTrId("intranetIP"), view: address },
                    { text: qsTrId("memoryInfo"), view: memory }
                ]

                Component { id: speed; Tile { text: qsTrId("networkSpeed") } }
                Component { id: traffic; Tile { text: qsTrId("trafficUsage"); implicitHeight: 150 } }
                Component { id: address; Tile { text: qsTrId("intranetIP") } }
                Component { id: memory; Tile { text: qsTrId("memoryInfo") } }
            }
        }

        Specimen {
            name: "CornerButton"
            use: "Adds or removes what it stands on."

            Item {
                Layout.fillWidth: true
                Layout.topMargin: 8
                implicitHeight: card.implicitHeight

                Tile {
                    id: card

                    width: parent.width
                    text: qsTrId("memoryInfo")
                }
                CornerButton {
                    icon.name: "add"
                    text: qsTrId("add")
                }
            }
        }
    }

    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "DonutChart"
            use: "Shares of a whole."

            DonutChart {
                implicitWidth: 140
                implicitHeight: 140
                stroke: Theme.scaleByAppTextScale(10)
                earlier: [1, 1, 1]
                values: [900, 80, 20]
                colors: [Theme.primary, Theme.green, Theme.orange]

                NumberAnimation on progress { from: 0; to: 1; duration: 600 }
            }
        }

        Specimen {
            name: "SpeedAreaChart"
            use: "The course of a speed, where it is the card's subject."

            SpeedAreaChart {
                Layout.fillWidth: true
                implicitHeight: 120
                color: Theme.primary
                points: Array.from({ length: 12 }, (_, i) => Qt.point(i / 11, 0.5 + 0.4 * Math.sin(i)))
            }
        }

        Specimen {
            name: "GlowBackground"
            use: "A dark ground for something festive."

            GlowBackground {
                Layout.fillWidth: true
                implicitHeight: 180
            }
        }
    }
}
