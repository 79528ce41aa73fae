import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// A panel with a list that can be loaded anew, and what stands in its place while there is none.
Panel {
    id: root

    default property alias list: slot.data
    required property string title
    property string count
    property bool loading: false
    property bool failed: false
    property bool empty: false
    property string failure
    property string nothing
    property string nothingIcon
    property string refreshName

    signal refresh

    spacing: Theme.panelGap

    RowLayout {
        spacing: Theme.rowGap

        UnbrokenText {
            Layout.fillWidth: true
            Layout.maximumWidth: Math.ceil(implicitWidth)
            text: root.title
            full: Theme.panelTitle
            Accessible.role: Accessible.Heading
        }

        StatusBadge {
            visible: root.count !== ""
            text: root.count
            accent: Theme.onSurfaceVariant
        }

        Item {
            Layout.fillWidth: true
        }

        TightButton {
            objectName: root.refreshName
            tight: root.width < 540 * Theme.scale
            busy: root.loading && !root.empty
            icon.name: "refresh"
            text: qsTrId("refreshData")
            onClicked: root.refresh()
        }
    }

    StatusView {
        Layout.fillWidth: true
        visible: root.failed || root.empty
        implicitHeight: 280 * Theme.scale
        busy: root.loading
        icon: root.failed ? "cloud_off" : root.nothingIcon
        text: busy ? "" : root.failed ? root.failure : root.nothing
        action: root.failed && !busy ? qsTrId("retry") : ""
        actionIcon: "refresh"
        actionName: root.refreshName + "-retry"
        onTriggered: root.refresh()
    }

    ColumnLayout {
        id: slot

        visible: !root.failed && !root.empty
        spacing: Theme.panelGap
    }
}
