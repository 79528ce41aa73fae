pragma ComponentBehavior: Bound

import QtQuick
import Tarsil.Dashboard
import Tarsil.Widgets

// Starts and stops the connection, and tells by its look which of both it would do.
IconButton {
    id: control

    required property DashboardController dashboard
    readonly property bool started: dashboard.started
    readonly property color tone: started ? Theme.good : Theme.primary
    readonly property string connection: dashboard.status

    objectName: "tarsil-power-button"
    hintAbove: true
    ink: started ? "white" : tone
    text: started || dashboard.pending ? qsTrId("stopAcceleration") : qsTrId("startAcceleration")
    // Whoever doesn't see the page hears here how the connection changes, or where the keyboard stands.
    Accessible.name: `${text}, ${qsTrId(connection)}`
    Component.onCompleted: connectionChanged.connect(() => { if (!activeFocus) Speech.say(qsTrId(connection)) })
    enabled: dashboard.connectable
    scale: down ? 0.97 : 1
    // Only the disc is pressed, not its corners.
    containmentMask: QtObject {
        function contains(point: point): bool {
            return Math.hypot(point.x - control.width / 2, point.y - control.height / 2) <= control.size / 2
        }
    }
    onClicked: dashboard.toggleConnection()

    Behavior on scale { NumberAnimation { duration: 100 } }
    // With the disc, or it would be white on white for a moment.
    ColorFade on ink { duration: 260 }

    // qmllint disable deferred-property-id
    background: Item {
        // Two rings of light around it.
        Repeater {
            model: [0.24, 0.11]

            Rectangle {
                required property real modelData

                anchors.centerIn: parent
                width: control.size * (1 + modelData)
                height: width
                radius: width / 2
                color: Qt.alpha(control.tone, control.started ? 0.14 : 0.05)

                ColorFade on color { duration: 260 }
            }
        }

        SoftShadow {
            anchors.fill: parent
            radius: control.size / 2
            elevation: 20
            color: control.tone
            opacity: control.started ? 0.5 : 0.22
        }

        ControlGround {
            id: disc

            // Shades of the colour that white can be read on, or a faint tint of it.
            property color high: control.started ? Qt.darker(control.tone, Theme.dark ? 1.2 : 0.97)
                : Qt.tint(Theme.panel, Qt.alpha(control.tone, 0.02))
            property color low: control.started ? Qt.darker(control.tone, Theme.dark ? 1.8 : 1.36)
                : Qt.tint(Theme.panel, Qt.alpha(control.tone, 0.14))

            anchors.fill: parent
            control: control
            ink: control.ink
            radius: width / 2
            border.width: control.started ? 1.5 : 3
            border.color: control.started ? Qt.rgba(1, 1, 1, 0.35) : Qt.tint(high, Qt.alpha(control.tone, 0.65))
            gradient: Gradient {
                GradientStop { position: 0; color: disc.high }
                GradientStop { position: 1; color: disc.low }
            }

            ColorFade on high { duration: 260 }
            ColorFade on low { duration: 260 }
        }
    }

    contentItem: Item {
        AppIcon {
            anchors.centerIn: parent
            visible: !ring.visible
            name: "power_settings_new"
            size: control.size * 0.5
            color: control.ink
        }

        ProgressRing {
            id: ring

            anchors.centerIn: parent
            visible: control.dashboard.pending && !control.dashboard.suspended
            width: control.size * 0.4
            height: width
            stroke: 6
            color: control.ink
        }
    }
    // qmllint enable deferred-property-id
}
