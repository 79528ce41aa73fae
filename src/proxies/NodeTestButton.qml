import QtQuick
import Tarsil.Widgets

// Tests one node of the node page. Its text is what is known of the latency.
NodeRowButton {
    id: control

    required property int pixelSize

    implicitHeight: Math.max(26, implicitContentHeight + 8)
    leftPadding: 6
    rightPadding: 8

    contentItem: Row {
        spacing: 4

        AppIcon {
            anchors.verticalCenter: parent.verticalCenter
            visible: !control.busy
            name: "bolt"
            size: 16
            color: Theme.primary
        }

        BusyRing {
            anchors.verticalCenter: parent.verticalCenter
            visible: active
            active: control.busy
            width: 16
            height: 16
            color: Theme.primary
        }

        AppText {
            anchors.verticalCenter: parent.verticalCenter
            text: control.text
            font: Theme.fontOf(control.pixelSize, 500)
            color: Theme.onSurfaceVariant
            wrapMode: Text.NoWrap
            Accessible.ignored: true
        }
    }

    background: ControlGround {
        control: control
        ink: Theme.primary
        radius: 9
    }
}
