import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// One login server: whether it answers, how fast or why not, and a test of its own. Its address isn't shown.
Rectangle {
    id: root

    required property int place
    required property var endpoint
    readonly property bool reachable: endpoint.reachable ?? false
    readonly property bool narrow: width < 440

    signal testWanted

    implicitHeight: grid.implicitHeight + 16
    radius: Theme.radius
    color: "transparent"
    border.width: 1
    border.color: Theme.line

    GridLayout {
        id: grid

        anchors.left: parent.left
        anchors.right: parent.right
        anchors.verticalCenter: parent.verticalCenter
        anchors.leftMargin: 16
        anchors.rightMargin: 8
        columns: 4
        columnSpacing: Theme.rowGap
        rowSpacing: 2

        AppIcon {
            name: root.reachable ? "check_circle" : "cancel"
            size: 22
            color: root.reachable ? "#00a56e" : Theme.error
        }

        AppText {
            id: name

            Layout.fillWidth: true
            Layout.minimumHeight: Theme.buttonHeight
            text: qsTrId("loginEndpointLabel").arg(root.place + 1)
            font: Theme.rowTitle
            maximumLineCount: 2
            verticalAlignment: Text.AlignVCenter
        }

        AppText {
            objectName: "api-health-value-" + root.place
            Layout.columnSpan: root.narrow ? 2 : 1
            Layout.rightMargin: root.narrow ? 12 : 0
            Layout.minimumHeight: Theme.buttonHeight
            verticalAlignment: Text.AlignVCenter
            text: root.reachable ? root.endpoint.latency + " " + qsTrId("millisecondsShort") : qsTrId("unreachable")
            font: Theme.textFont(14, 500)
            color: root.reachable ? Theme.onSurfaceVariant : Theme.error
        }

        TextButton {
            objectName: "api-health-test-" + root.place
            Layout.row: root.narrow ? 2 : 0
            Layout.column: root.narrow ? 1 : 3
            Layout.columnSpan: root.narrow ? 3 : 1
            Layout.alignment: Qt.AlignRight
            horizontalPadding: 12
            text: qsTrId("testEndpoint")
            Accessible.name: `${text} ${name.text}`
            icon.name: "speed"
            busy: root.endpoint.testing ?? false
            onClicked: root.testWanted()
        }

        AppText {
            objectName: "api-health-reason-" + root.place
            Layout.row: 1
            Layout.column: 1
            Layout.columnSpan: 3
            Layout.fillWidth: true
            Layout.rightMargin: 12
            Layout.bottomMargin: 8
            visible: text !== ""
            text: root.endpoint.reason ?? ""
            font: Theme.description
            color: Theme.error
        }
    }
}
