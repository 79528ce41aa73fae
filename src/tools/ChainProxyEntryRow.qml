import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// One proxy behind the node. While another one runs it is locked.
Rectangle {
    id: root

    required property string name
    required property string address
    required property bool active
    required property bool locked
    required property bool busy
    // Nothing runs, so it may be changed.
    required property bool editable
    readonly property bool wide: width >= 560

    signal toggled
    signal edited
    signal deleted

    Layout.fillWidth: true
    implicitHeight: grid.implicitHeight + 24
    radius: Theme.radius + 2
    color: active ? Qt.alpha(Theme.secondaryContainer, 0.34) : Theme.overlayTile
    border.width: active ? 1.5 : 0
    border.pixelAligned: false
    border.color: Theme.primary

    ColorFade on color {}

    GridLayout {
        id: grid

        x: 16
        y: 12
        width: parent.width - 26
        columns: 3
        columnSpacing: 14
        rowSpacing: 4

        Item {
            implicitWidth: 24
            implicitHeight: 24

            SpinningGearIcon { visible: root.active; active: root.active; size: 24 }
            AppIcon { visible: !root.active; name: "hub"; size: 24; opacity: root.locked ? 0.55 : 1 }
        }

        ColumnLayout {
            spacing: 2

            AppText {
                Layout.fillWidth: true
                text: root.name
                font: Theme.textFont(15, 900)
                color: root.locked ? Theme.onSurfaceVariant : Theme.onSurface
            }

            AppText {
                Layout.fillWidth: true
                text: root.address
                font: Theme.description
                color: Theme.onSurfaceVariant
            }

            AppText {
                Layout.fillWidth: true
                visible: root.locked
                text: qsTrId("chainProxyLocked")
                font: Theme.bodySmall
                color: Theme.onSurfaceVariant
            }
        }

        RowLayout {
            Layout.row: root.wide ? 0 : 1
            Layout.column: root.wide ? 2 : 0
            Layout.columnSpan: root.wide ? 1 : 3
            Layout.alignment: Qt.AlignRight | Qt.AlignVCenter
            spacing: 4

            TextButton {
                objectName: "chain-proxy-toggle-" + root.name
                Layout.rightMargin: 4
                text: qsTrId(root.active ? "disableProxy" : "enableProxy")
                Accessible.name: `${text} ${root.name}`
                enabled: !root.locked
                busy: root.busy
                ink: root.active ? Theme.onPrimary : Theme.primary
                fill: root.active ? Theme.primary : Theme.secondaryContainer
                onClicked: root.toggled()
            }

            IconButton {
                objectName: "chain-proxy-edit-" + root.name
                icon.name: "edit"
                text: qsTrId("edit")
                Accessible.name: `${text} ${root.name}`
                enabled: root.editable
                onClicked: root.edited()
            }

            IconButton {
                objectName: "chain-proxy-delete-" + root.name
                icon.name: "delete"
                text: qsTrId("delete")
                Accessible.name: `${text} ${root.name}`
                enabled: root.editable
                onClicked: root.deleted()
            }
        }
    }
}
