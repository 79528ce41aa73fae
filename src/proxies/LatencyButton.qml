import QtQuick
import Tarsil.Widgets

// Tests one node, and shows what came out. All of a list are equally wide, so that the figures stand below each other.
NodeRowButton {
    id: control

    // Milliseconds; 0 while a test runs, negative after a failed one, undefined before the first.
    required property var delay
    required property color accent
    required property bool narrow
    readonly property int iconRoom: narrow ? 18 : 22
    readonly property color ink: Theme.legible(accent)

    implicitHeight: Math.max(32, implicitContentHeight + 12)
    leftPadding: narrow ? 7 : 9
    rightPadding: narrow ? 8 : 10
    busy: delay === 0
    text: delay === undefined ? qsTrId("delayTest") : busy ? "" : delay < 0 ? qsTrId("timeout")
        : qsTrId("referenceDelayValue").arg(delay)
    Accessible.name: text || qsTrId("testingStatus")

    // qmllint disable deferred-property-id
    contentItem: Item {
        implicitWidth: control.iconRoom + label.implicitWidth
        implicitHeight: label.implicitHeight

        AppIcon {
            anchors.verticalCenter: parent.verticalCenter
            visible: !control.busy
            name: "speed"
            size: control.narrow ? 14 : 16
            color: control.ink
        }

        BusyRing {
            anchors.verticalCenter: parent.verticalCenter
            width: 16
            height: 16
            active: control.busy
            color: control.ink
        }

        FigureText {
            id: label

            anchors.verticalCenter: parent.verticalCenter
            anchors.right: parent.right
            width: parent.width - control.iconRoom
            text: control.text
            color: control.ink
            Accessible.ignored: true
        }
    }
    // qmllint enable deferred-property-id

    background: ControlGround {
        control: control
        ink: control.ink
        radius: 10
        border.width: 1
        border.color: Qt.alpha(control.accent, 0.45)
    }
}
