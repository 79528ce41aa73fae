pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// One day of the traffic, for narrow windows.
Rectangle {
    id: root

    required property int index
    // Date, download, upload, rate and what was charged.
    required property var figures

    objectName: "traffic-record-" + index
    width: ListView.view?.width ?? 0
    height: column.implicitHeight + 28
    radius: Theme.radius
    color: Theme.tile

    ColumnLayout {
        id: column

        x: 14
        y: 14
        width: parent.width - 28
        spacing: 10

        RowLayout {
            spacing: 10

            AppText {
                Layout.fillWidth: true
                text: root.figures[0]
                font: Theme.textFont(14, 700)
            }

            AppText {
                text: root.figures[4]
                font: Theme.textFont(17, 800)
                color: Theme.primary
            }
        }

        RowLayout {
            spacing: 10

            Repeater {
                model: [qsTrId("downloadTraffic"), qsTrId("uploadTraffic"), qsTrId("trafficRate")]

                Column {
                    id: figure

                    required property string modelData
                    required property int index

                    Layout.fillWidth: true
                    Layout.preferredWidth: 1
                    Layout.alignment: Qt.AlignTop
                    spacing: 2

                    UnbrokenText {
                        width: parent.width
                        text: figure.modelData
                        full: Theme.bodySmall
                        color: Theme.onSurfaceVariant
                    }

                    UnbrokenText {
                        width: parent.width
                        text: root.figures[figure.index + 1]
                        full: Theme.textFont(14, 700)
                    }
                }
            }
        }
    }
}
