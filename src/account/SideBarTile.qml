import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// An entry at the foot of the side bar: quieter than the pages, in a box of its own.
Pressable {
    id: control

    property string detail
    // Of the icon, while it tells of a state.
    property color accent: "transparent"
    default property alias end: row.data

    implicitHeight: Math.max(56, implicitContentHeight + 12)
    leftPadding: 8
    rightPadding: 9
    Accessible.description: detail

    // qmllint disable deferred-property-id
    contentItem: RowLayout {
        id: row

        spacing: control.detail ? 8 : 12

        Rectangle {
            implicitWidth: control.detail ? 40 : 38
            implicitHeight: implicitWidth
            radius: 12
            color: control.accent.a > 0 ? Theme.faint(control.accent) : Theme.panel

            AppIcon {
                anchors.centerIn: parent
                visible: !control.busy
                name: control.icon.name
                color: control.accent.a > 0 ? control.accent : Theme.onSurface
            }

            BusyRing {
                anchors.centerIn: parent
                active: control.busy
                color: Theme.onSurface
            }
        }

        ColumnLayout {
            spacing: 1

            AppText {
                Layout.fillWidth: true
                text: control.text
                font: Theme.steadyFont(13, 600)
                maximumLineCount: 2
                Accessible.ignored: true
            }

            AppText {
                Layout.fillWidth: true
                visible: text !== ""
                text: control.detail
                font: Theme.steadyFont(11, 400)
                color: Theme.onSurfaceVariant
                maximumLineCount: 2
                Accessible.ignored: true
            }
        }
    }
    // qmllint enable deferred-property-id

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        color: Theme.tile
    }
}
