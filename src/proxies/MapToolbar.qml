import QtQuick
import Tarsil.Widgets

// How many nodes a map shows, and the buttons that zoom it.
Rectangle {
    id: root

    required property int count
    required property real zoom

    signal zoomed(step: real)
    signal reset

    implicitWidth: row.width + 16
    implicitHeight: row.height + 4
    radius: height / 2
    color: Qt.alpha(Theme.overlay, 0.92)
    border.width: 1
    border.color: Theme.line

    // Between the buttons the map isn't dragged.
    MouseArea { anchors.fill: parent }

    SoftShadow {
        anchors.fill: parent
        z: -1
        radius: parent.radius
        elevation: 3
        opacity: Theme.shadowOpacity
    }

    Row {
        id: row

        x: 12
        y: 2

        AppIcon {
            anchors.verticalCenter: parent.verticalCenter
            name: "public"
            size: 16
        }

        AppText {
            objectName: "tarsil-map-node-count"
            anchors.verticalCenter: parent.verticalCenter
            leftPadding: 6
            rightPadding: 8
            text: qsTrId("nodesCount").arg(root.count)
            font: Theme.steadyFont(12, 600)
        }

        IconButton {
            objectName: "tarsil-map-zoom-out"
            size: 31
            icon.name: "remove"
            text: qsTrId("zoomOut")
            enabled: root.zoom > 1.01 || KeyboardUse.current && activeFocus
            steps: true
            onClicked: root.zoomed(-0.5)
        }

        IconButton {
            objectName: "tarsil-map-reset"
            size: 31
            icon.name: "center_focus_strong"
            text: qsTrId("reset")
            onClicked: root.reset()
        }

        IconButton {
            objectName: "tarsil-map-zoom-in"
            size: 31
            icon.name: "add"
            text: qsTrId("zoomIn")
            enabled: root.zoom < 4.99 || KeyboardUse.current && activeFocus
            steps: true
            onClicked: root.zoomed(0.5)
        }
    }
}
