import QtQuick
import Tarsil.Widgets

// What the map tells about a node whose marker was pressed.
Rectangle {
    id: root

    required property var node
    readonly property string name: node.name ?? ""
    readonly property string latencyText: node.delay === undefined ? qsTrId("notTested")
        : node.delay === 0 ? qsTrId("testingStatus")
        : qsTrId("referenceStandardizedDelay") + " "
            + (node.delay < 0 ? qsTrId("timeout") : node.delay + " " + qsTrId("millisecondsShort"))

    objectName: "tarsil-map-node-label-" + name
    implicitWidth: Math.max(title.implicitWidth + 10, latency.implicitWidth) + 24
    implicitHeight: column.height + 14
    radius: 12
    color: Qt.alpha(Theme.overlay, 0.97)
    border.width: 1
    border.color: Theme.line

    SoftShadow {
        anchors.fill: parent
        z: -1
        radius: parent.radius
        opacity: Theme.shadowOpacity
    }

    Column {
        id: column

        anchors.centerIn: parent
        spacing: 2

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            spacing: 6

            OnlineStatusDot {
                anchors.verticalCenter: parent.verticalCenter
                online: root.node.online
                size: 4
            }

            AppText {
                id: title

                width: Math.min(implicitWidth, root.width - 34)
                text: root.name
                font: Theme.textFont(12, 700)
                maximumLineCount: 1
            }
        }

        AppText {
            id: latency

            objectName: "tarsil-map-node-latency"
            anchors.horizontalCenter: parent.horizontalCenter
            text: root.latencyText
            font: Theme.textFont(11, 500)
            color: Theme.onSurfaceVariant
        }
    }
}
