pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Tools
import Tarsil.Widgets

// Under which address the traffic leaves.
AppDialogFrame {
    id: root

    required property IpLookupDialogController lookup
    readonly property bool known: !lookup.loading && !lookup.failed

    objectName: "ip-lookup-dialog"
    maximumWidth: 700
    maximumHeight: 820
    icon: "location_on"
    accent: Theme.green
    title: qsTrId("ipLookup")
    subtitle: lookup.loading ? "…" : lookup.address

    News { text: root.known ? `${root.lookup.address}\n${root.lookup.country}` : "" }

    StatusView {
        Layout.fillWidth: true
        visible: !root.known
        busy: root.lookup.loading
        icon: "error_outline"
        text: busy ? "" : qsTrId("ipLookupFailed")
        action: busy ? "" : qsTrId("retry")
        actionName: "ip-lookup-retry"
        actionIcon: "refresh"
        next: copy
        onTriggered: root.lookup.fetchPublicIpInfo()
    }

    Rectangle {
        Layout.fillWidth: true
        visible: root.known
        implicitHeight: panel.implicitHeight + 32
        radius: Theme.radius
        color: Theme.overlayTile

        GridLayout {
            id: panel

            x: 18
            y: 16
            width: parent.width - 34
            columns: width < 360 * Theme.scale ? 1 : 2
            columnSpacing: Theme.rowGap
            rowSpacing: Theme.rowGap

            ColumnLayout {
                spacing: 2

                AppText {
                    Layout.fillWidth: true
                    text: qsTrId("publicIp")
                    font: Theme.description
                    color: Theme.onSurfaceVariant
                }

                SelectableText {
                    objectName: "ip-lookup-address"
                    Layout.fillWidth: true
                    text: root.lookup.address
                    font: Theme.textFont(root.width < 520 ? 22 : 26, 900)
                    wrapMode: TextEdit.WrapAnywhere
                }
            }

            CopyButton {
                id: copy

                objectName: "ip-lookup-copy"
                content: root.lookup.address
            }
        }
    }

    ColumnLayout {
        Layout.fillWidth: true
        Layout.leftMargin: 18
        Layout.rightMargin: 18
        Layout.topMargin: 6
        visible: root.known
        spacing: 10

        FactRow { label: qsTrId("countryRegion"); value: root.lookup.country }
        FactRow { label: qsTrId("provinceCity"); value: root.lookup.region; ruled: true }
        FactRow { label: qsTrId("carrier"); value: root.lookup.carrier; ruled: true }
        FactRow { label: qsTrId("organization"); value: root.lookup.organization; ruled: true }
        FactRow { label: qsTrId("asnLabel"); value: root.lookup.asn; ruled: true }
        FactRow { label: qsTrId("timezoneLabel"); value: root.lookup.timezone; ruled: true }
        FactRow { label: qsTrId("dataSource"); value: root.lookup.source; ruled: true }
    }
}
