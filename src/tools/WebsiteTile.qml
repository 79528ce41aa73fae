import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// Leads to a website, after a question.
Pressable {
    id: control

    default property alias mark: slot.data
    property string description

    implicitHeight: Math.max(72, implicitContentHeight + 24)
    horizontalPadding: 16
    verticalPadding: 12
    Layout.fillWidth: true
    role: Accessible.Link
    Accessible.description: description

    // qmllint disable deferred-property-id
    contentItem: RowLayout {
        spacing: Theme.rowGap

        Item {
            id: slot

            implicitWidth: childrenRect.width
            implicitHeight: childrenRect.height
        }

        ColumnLayout {
            spacing: 2

            UnbrokenText {
                Layout.fillWidth: true
                text: control.text
                full: Theme.rowTitle
                Accessible.ignored: true
            }

            AppText {
                Layout.fillWidth: true
                visible: text !== ""
                text: control.description
                font: Theme.description
                color: Theme.onSurfaceVariant
                Accessible.ignored: true
            }
        }

        AppIcon {
            name: "open_in_new"
            size: 18
        }
    }
    // qmllint enable deferred-property-id

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        radius: 16
        color: Theme.overlayTile
    }
}
