import QtQuick
import Tarsil.Announcements
import Tarsil.Widgets

// What the operator has to say to this account runs along the dashboard, one message after another. A press opens the
// one that runs.
Pressable {
    id: root

    required property SiteMessageController messages
    // Where the keyboard goes on once the last message is read.
    required property Item next
    property bool compact: false
    readonly property var message: messages.current
    readonly property bool isShown: message.id !== undefined
    // Of its way: at 0 the text enters at the right, at 1 it has left at the left.
    property real progress: 0

    // Where the text comes and goes.
    component Fade: Rectangle {
        id: fade

        y: 1
        width: 20
        height: parent.height - 2
        gradient: Gradient {
            orientation: Gradient.Horizontal

            GradientStop { position: 0; color: fade.color }
            GradientStop { position: 1; color: Qt.alpha(fade.color, 0) }
        }
    }

    objectName: "tarsil-marquee-bar"
    visible: isShown
    implicitHeight: compact ? 42 : 46
    text: message.text ?? ""
    onClicked: messages.open()

    NextStop { next: root.next }

    Connections {
        target: root.messages

        function onChanged() {
            root.progress = 0
            if (root.isShown) popIn.restart()
        }
    }

    FrameAnimation {
        running: root.visible && root.Window.active && Theme.animated
        onTriggered: {
            root.progress += 1000 * Math.min(frameTime, 0.1) / root.message.time
            if (root.progress < 1) return
            // Whoever comes to it by keyboard opens what he has read or heard.
            if (KeyboardUse.current && root.activeFocus) root.progress = 0
            else root.messages.next()
        }
    }

    // qmllint disable deferred-property-id
    contentItem: Item {
        AppIcon {
            x: (root.height - width) / 2
            anchors.verticalCenter: parent.verticalCenter
            name: "campaign"
            size: root.compact ? 22 : 25
            color: Theme.primary

            Rectangle {
                anchors.right: parent.right
                width: 7
                height: 7
                radius: 3.5
                color: Theme.error
            }
        }

        Item {
            id: track

            x: root.height
            width: (place.visible ? place.x : chip.x) - x - Theme.gap
            height: parent.height
            clip: true

            AppText {
                id: words

                objectName: "marquee-message-" + root.message.id
                anchors.verticalCenter: parent.verticalCenter
                text: root.text
                font: Theme.textFont(14, 700)
                wrapMode: Text.NoWrap
                elide: Text.ElideNone
                Accessible.ignored: true
                transform: Translate { x: track.width - root.progress * (track.width + words.width) }
            }

            Fade {
                id: entrance

                anchors.right: parent.right
                color: Qt.tint(ground.color, Qt.alpha(ground.ink, ground.inked))
                rotation: 180
            }

            Fade { color: entrance.color }
        }

        AppText {
            id: place

            x: chip.x - width - 8
            anchors.verticalCenter: parent.verticalCenter
            visible: !root.compact
            text: root.message.place ?? ""
            font: Theme.bodySmall
            color: Theme.onSurfaceVariant
            Accessible.ignored: true
        }

        Rectangle {
            id: chip

            objectName: "marquee-view-" + root.message.id
            anchors.right: parent.right
            anchors.rightMargin: 5
            anchors.verticalCenter: parent.verticalCenter
            width: label.width + 38
            height: parent.height - 10
            radius: height / 2
            color: Theme.secondaryContainer

            AppText {
                id: label

                x: 14
                anchors.verticalCenter: parent.verticalCenter
                text: root.compact ? qsTrId("view") : qsTrId("viewDetails")
                font: Theme.textFont(13, 700)
                wrapMode: Text.NoWrap
                color: Theme.primary
                Accessible.ignored: true
            }

            AppIcon {
                anchors.right: parent.right
                anchors.rightMargin: 6
                anchors.verticalCenter: parent.verticalCenter
                name: "chevron_right"
                size: 18
                color: Theme.primary
            }

            NumberAnimation on scale {
                id: popIn

                from: 0.9
                to: 1
                duration: 650
                easing.type: Easing.BezierSpline
                easing.bezierCurve: Theme.popInCurve
            }
        }
    }

    background: ControlGround {
        id: ground

        control: root
        ink: Theme.onSurface
        radius: root.height / 2
        color: Theme.panel
        border.width: 1
        border.color: Theme.line
    }
    // qmllint enable deferred-property-id
}
