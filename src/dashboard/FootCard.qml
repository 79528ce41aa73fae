import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// A figure about the program itself, in one line.
Pressable {
    id: control

    default property alias figure: figure.data

    Layout.fillWidth: true
    Layout.preferredWidth: 1
    implicitHeight: Math.max(48, implicitContentHeight + 16)
    horizontalPadding: 18

    // qmllint disable deferred-property-id
    contentItem: RowLayout {
        spacing: 10

        AppIcon { name: control.icon.name }

        AppText {
            Layout.fillWidth: true
            text: control.text
            font: Theme.description
            color: Theme.onSurfaceVariant
            maximumLineCount: 1
            Accessible.ignored: true
        }

        Row {
            id: figure

            spacing: 8
        }
    }
    // qmllint enable deferred-property-id

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        color: Qt.alpha(Theme.panel, 0.7)
        radius: 16
        border.width: 1
        border.color: Theme.line
    }
}
