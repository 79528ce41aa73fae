import QtQuick
import Tarsil.Widgets

// A node with all that is known about it: in one line where there is room, else below its name.
Pressable {
    id: control

    required property string name
    required property string flag
    required property var tags
    required property string rate
    required property var delay
    required property var online
    required property bool available
    required property bool selected
    required property bool fixed
    // Without tags and rate.
    required property bool narrow
    // While all are tested, none is tested alone.
    required property bool locksTests
    // As wide as the widest texts, so that all rows have the same columns.
    required property real latencyWidth
    required property real testWidth
    required property int smallText

    readonly property int textLeft: 38 + (narrow ? 10 : Theme.rowGap)
    readonly property bool stacked: narrow || width < 500 * Theme.scale
    readonly property bool offline: online === false
    readonly property bool running: delay === 0
    readonly property string latency: delay === undefined ? qsTrId("notTested") : running ? qsTrId("testingStatus")
        : delay < 0 ? qsTrId("timeout") : qsTrId("referenceDelayValue").arg(delay)
    readonly property color accent: online ? Theme.dark ? "#46e39c" : "#15b968"
        : offline ? Theme.dark ? "#ff7389" : "#e74261" : Theme.outline

    signal tested

    objectName: "tarsil-node-row-" + name
    implicitHeight: Math.max(Theme.rowHeight, implicitContentHeight + topPadding + bottomPadding)
    verticalPadding: 9
    leftPadding: narrow ? 9 : 12
    rightPadding: narrow ? 11 : 14
    focusPolicy: Qt.ClickFocus
    text: name
    role: Accessible.RadioButton
    isOn: selected
    Accessible.description: (offline ? qsTrId("nodeBackendOffline") : latency)
        + (control.rate === "--" ? "" : ", " + control.rate)

    // qmllint disable deferred-property-id
    contentItem: Item {
        id: body

        readonly property real lastLine: title.height + (control.narrow ? 2 : tags.height + 6)

        implicitHeight: control.stacked ? lastLine + test.height : Math.max(badge.height, title.height + 4 + tags.height)

        SettingsIconBadge {
            id: badge

            y: (parent.height - height) / 2
            flag: control.flag
            accent: control.accent
            size: 38
            radius: 19
        }

        AppText {
            id: title

            objectName: "tarsil-node-name-" + control.name
            x: control.textLeft
            width: (control.stacked ? dot.x : test.x) - x - 10 - (control.fixed ? mark.width + 4 : 0)
            text: control.name
            horizontalAlignment: Text.AlignLeft  // beside its flag, in each script
            font: Theme.textFont(14, control.selected ? 800 : 600)
            maximumLineCount: 2
            Accessible.ignored: true
        }

        FixedNodeMark {
            id: mark

            x: title.x + Math.min(title.implicitWidth, title.width) + 4
            y: (title.height - height) / 2
            visible: control.fixed
        }

        NodeTags {
            id: tags

            x: control.textLeft
            y: title.height + 4
            visible: !control.narrow
            tags: control.tags
        }

        // A press on a button that is off would go through to the row.
        MouseArea { anchors.fill: test }

        NodeTestButton {
            id: test

            objectName: "tarsil-node-test-" + control.name
            x: control.stacked ? control.textLeft - leftPadding : rate.x - control.testWidth - 10
            y: control.stacked ? body.lastLine : (parent.height - height) / 2
            text: control.offline ? qsTrId("nodeBackendOffline") : control.running ? qsTrId("delayTest") : control.latency
            busy: control.running
            pixelSize: control.smallText
            enabled: control.available && !control.locksTests
            row: control
            onClicked: control.tested()
        }

        NodeRate {
            id: rate

            x: parent.width - width - (control.stacked ? 0 : control.latencyWidth + Theme.rowGap)
            y: control.stacked ? tags.y + (tags.height - height) / 2 : (parent.height - height) / 2
            visible: !control.narrow
            alone: control.stacked
            rate: control.rate
        }

        Rectangle {
            id: dot

            x: parent.width - width
            y: control.stacked ? (title.height - height) / 2 : status.y - height - 5
            width: 8
            height: 8
            radius: 4
            color: control.accent
        }

        FigureText {
            id: status

            anchors.right: parent.right
            y: control.stacked ? test.y + (test.height - height) / 2 : (parent.height - height + dot.height + 5) / 2
            visible: !control.offline
            text: control.latency
            pixelSize: control.smallText
            color: control.online && control.delay > 0 ? Theme.legible(control.accent) : Theme.onSurfaceVariant
            Accessible.ignored: true
        }
    }
    // qmllint enable deferred-property-id

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        color: control.selected ? Qt.tint(Theme.panel, Qt.alpha(Theme.primary, 0.12)) : Theme.tile
        border.width: control.selected ? 1.5 : 0
        border.color: Theme.primary
        ringInside: true

        ColorFade on color {}
    }
}
