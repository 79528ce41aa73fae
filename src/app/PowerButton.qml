import QtQuick
import Tarsil.App
import Tarsil.Widgets

// Starts and stops the connection.
Pressable {
    id: control

    required property PowerSwitch power
    readonly property color tone: power.connected ? Theme.good : Theme.primary

    implicitWidth: 120
    implicitHeight: 120
    objectName: "power-button"
    text: power.connected || power.connecting ? qsTrId("stopAcceleration") : qsTrId("startAcceleration")
    onClicked: power.toggle()

    contentItem: Item {
        AppIcon {
            anchors.centerIn: parent
            visible: !control.power.connecting
            name: "power_settings_new"
            size: 56
            color: control.tone
        }

        ProgressRing {
            anchors.centerIn: parent
            visible: control.power.connecting
            width: 48
            height: 48
        }
    }

    background: ControlGround {
        control: control
        ink: control.tone
        radius: width / 2
        color: Qt.tint(Theme.panel, Theme.faint(control.tone))
        border.width: 3
        border.color: control.tone
    }
}
