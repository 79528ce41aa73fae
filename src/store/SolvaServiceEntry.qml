import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// The way to the orders of a service that has a list of its own.
Pressable {
    id: control

    implicitHeight: Math.max(72, words.implicitHeight + 28)
    Layout.fillWidth: true
    Layout.preferredWidth: 1

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        radius: Theme.panelRadius
        color: Theme.panel
        border.width: 1
        border.color: Theme.line
    }

    // qmllint disable deferred-property-id
    contentItem: Item {
        Rectangle {
            x: 18
            anchors.verticalCenter: parent.verticalCenter
            width: 44
            height: 44
            radius: 22
            color: Theme.faint(Theme.primary)

            AppIcon {
                anchors.centerIn: parent
                name: control.icon.name
                size: 22
                color: Theme.primary
            }
        }

        Column {
            id: words

            x: 76
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width - x - 48
            spacing: 1

            AppText {
                width: parent.width
                text: control.text
                font: Theme.rowTitle
                Accessible.ignored: true
            }

            AppText {
                width: parent.width
                text: qsTrId("solvaOpenBusinessOrders")
                font: Theme.description
                color: Theme.onSurfaceVariant
            }
        }

        AppIcon {
            x: parent.width - width - 16
            anchors.verticalCenter: parent.verticalCenter
            name: "chevron_right"
        }
    }
    // qmllint enable deferred-property-id
}
