pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Backend
import Tarsil.Widgets

// Which login servers answer, and why the others don't.
AppDialogFrame {
    id: root

    required property ApiStatusController status

    objectName: "api-health-dialog"
    title: qsTrId("loginEndpoint")
    subtitle: qsTrId("serviceStatus")
    icon: "dns"
    accent: Theme.blue
    maximumWidth: 680
    spacing: Theme.panelGap

    GridLayout {
        columns: root.width < 440 ? 1 : 2
        columnSpacing: 14
        rowSpacing: Theme.gap

        ApiHealthSummaryTile {
            id: available

            label: qsTrId("availableEndpoints")
            value: root.status.endpointCount > 0 ? root.status.reachableCount + "/" + root.status.endpointCount : "--/--"
        }
        ApiHealthSummaryTile {
            label: qsTrId("currentEndpoint")
            value: qsTrId("automaticSelection")
        }
    }

    GridLayout {
        columns: exportButton.implicitWidth + tests.implicitWidth + columnSpacing <= width ? 2 : 1
        columnSpacing: Theme.gap
        rowSpacing: Theme.gap

        TextButton {
            id: exportButton

            objectName: "api-health-export-logs"
            Layout.leftMargin: -12
            horizontalPadding: 12
            text: qsTrId("exportLogs")
            icon.name: "download"
            busy: root.status.exporting
            onClicked: root.status.exportLogs()
        }

        WrapRow {
            id: tests

            Layout.fillWidth: true
            toRight: true

            // They get the keyboard back after the test, and tell then what came of it.
            OutlinedButton {
                objectName: "api-health-refresh-config-button"
                text: qsTrId("refreshConfiguration")
                Accessible.description: `${available.label} ${available.value}`
                enabled: !root.status.checking
                onClicked: root.status.testAll()
            }
            FilledButton {
                objectName: "api-health-test-all-button"
                text: qsTrId("testAllEndpoints")
                Accessible.description: `${available.label} ${available.value}`
                enabled: !root.status.checking
                onClicked: root.status.testAll()
            }
        }
    }

    AppText {
        Layout.fillWidth: true
        text: qsTrId("apiReachabilityHint")
        font: Theme.bodySmall
        color: Theme.onSurfaceVariant
        lineHeight: Theme.lineHeight
    }

    ColumnLayout {
        objectName: "api-health-endpoints-list"
        visible: root.status.endpointCount > 0
        spacing: Theme.gap

        Repeater {
            // A row stays while its values change, and with it the focus.
            model: root.status.endpointCount

            ApiEndpointHealthRow {
                required property int index

                objectName: "api-health-endpoint-" + index
                Layout.fillWidth: true
                place: index
                endpoint: root.status.endpoints[index] ?? {}
                onTestWanted: root.status.testEndpoint(index)
            }
        }
    }

    ProgressRing {
        Layout.alignment: Qt.AlignHCenter
        Layout.margins: Theme.panelMargin
        visible: root.status.endpointCount === 0 && root.status.checking
    }

    NewsText {
        objectName: "api-health-failure"
        Layout.fillWidth: true
        Layout.margins: Theme.panelMargin
        visible: root.status.endpointCount === 0 && !root.status.checking
        horizontalAlignment: Text.AlignHCenter
        text: root.status.failure
        color: Theme.onSurfaceVariant
    }
}
