import QtQuick
import Tarsil.Widgets

// A node to choose. Where its name would get too little room, the test button stands in a line of its own.
Pressable {
    id: control

    required property string name
    required property string flag
    required property var delay
    required property var online
    required property bool available
    required property bool selected
    required property bool fixed
    required property real latencyWidth
    required property bool narrow
    readonly property color accent: online ? "#22c55e" : Theme.dark ? Theme.onSurfaceVariant : "black"
    readonly property real textLeft: badge.width + (narrow ? 10 : Theme.rowGap)
    readonly property real textRoom: availableWidth - textLeft - latencyWidth - 10
    readonly property bool stacked: textRoom < 110 * Theme.scale

    signal tested

    objectName: "node-" + name
    implicitHeight: Math.max(Theme.rowHeight, implicitContentHeight + topPadding + bottomPadding)
    padding: 9
    focusPolicy: Qt.ClickFocus
    text: name
    role: Accessible.RadioButton
    isOn: selected
    Accessible.description: online === false ? qsTrId("nodeBackendOffline")
        : delay === undefined ? qsTrId("notTested") : test.Accessible.name

    // qmllint disable deferred-property-id
    contentItem: Item {
        implicitHeight: control.stacked ? title.height + 6 + test.height : texts.height

        SettingsIconBadge {
            id: badge

            y: control.stacked ? 0 : (parent.height - height) / 2
            flag: control.flag
            accent: control.accent
            size: 36
        }

        Column {
            id: texts

            x: control.textLeft
            y: control.stacked ? 0 : (parent.height - height) / 2
            width: control.stacked ? parent.width - x : control.textRoom
            spacing: 5

            AppText {
                id: title

                width: parent.width
                text: control.name
                horizontalAlignment: Text.AlignLeft  // beside its flag, in each script
                font: Theme.textFont(14, control.selected ? 900 : 700)
                maximumLineCount: 2
                Accessible.ignored: true
            }

            Row {
                height: 8
                spacing: 6

                OnlineStatusDot {
                    online: control.online
                    size: 8
                }

                FixedNodeMark {
                    objectName: "node-fixed-" + control.name
                    anchors.verticalCenter: parent.verticalCenter
                    visible: control.fixed
                }
            }
        }

        // A press on a button that is off would go through to the tile.
        MouseArea { anchors.fill: test }

        LatencyButton {
            id: test

            objectName: "tarsil-selector-test-" + control.name
            x: parent.width - width
            y: control.stacked ? parent.height - height : (parent.height - height) / 2
            width: control.latencyWidth
            narrow: control.narrow
            delay: control.available ? control.delay : undefined
            accent: control.delay < 0 ? Theme.onSurfaceVariant : control.accent
            enabled: control.available
            row: control
            onClicked: control.tested()
        }
    }
    // qmllint enable deferred-property-id

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        color: control.selected ? Qt.tint(Theme.overlay, Qt.alpha(Theme.primary, 0.12))
            : Theme.dark ? Theme.overlayTile : Theme.overlay
        border.width: control.selected ? 1.5 : 1
        border.color: control.selected ? Theme.primary : Theme.line
        ringInside: true

        ColorFade on color {}
        ColorFade on border.color {}
    }
}
