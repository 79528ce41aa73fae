import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// One tool. The card and its button do the same.
Pressable {
    id: control

    required property string glyph
    required property color accent
    required property string description
    required property string actionLabel
    property bool compact: false
    readonly property int margin: compact ? 18 : 22
    // What the texts need when they are large.
    readonly property real needed: texts.height + action.height + 2 * margin + 16

    implicitHeight: compact ? 210 : 220
    Accessible.description: description

    background: ControlGround {
        control: control
        ink: control.accent
        radius: Theme.panelRadius - 4
        color: Theme.tile
    }

    // qmllint disable deferred-property-id
    contentItem: Item {
        SettingsIconBadge {
            id: tile

            x: control.margin
            y: control.margin
            icon: control.glyph
            accent: control.accent
            size: 58
        }

        Column {
            id: texts

            x: tile.x + tile.width + 16
            y: control.margin + 1
            width: control.width - x - control.margin
            spacing: 4

            UnbrokenText {
                width: parent.width
                text: control.text
                full: Theme.textFont(18, 900)
                maximumLineCount: 2
                Accessible.ignored: true
            }

            AppText {
                width: parent.width
                text: control.description
                font: Theme.textFont(control.compact ? 14 : 15, 400)
                color: Theme.onSurfaceVariant
                lineHeight: Theme.lineHeight
                maximumLineCount: 6
                Accessible.ignored: true
            }
        }

        // A width bound to the button's own text would go in a circle while the window is resized.
        RowLayout {
            id: action

            anchors.left: parent.left
            anchors.right: parent.right
            anchors.bottom: parent.bottom
            anchors.margins: control.margin

            TextButton {
                Layout.fillWidth: true
                Layout.maximumWidth: implicitWidth
                Layout.alignment: Qt.AlignRight
                focusPolicy: Qt.NoFocus
                Accessible.ignored: true
                ink: Theme.legible(control.accent)
                fill: Theme.faint(control.accent)
                icon.name: "bolt"
                text: control.actionLabel
                onClicked: control.clicked()
            }
        }
    }
    // qmllint enable deferred-property-id
}
