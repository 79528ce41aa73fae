import QtQuick
import Tarsil.Dashboard
import Tarsil.Widgets

// Whether the core runs. A press starts it anew.
FootCard {
    id: control

    required property CoreCardsController core

    objectName: "core-status"
    text: qsTrId("coreStatus")
    icon.name: "memory"
    locked: core.connecting
    Accessible.description: state.visible ? state.text : ""  // "Connected" would be taken for the connection
    onClicked: core.confirmCoreRestart()

    AppText {
        id: state

        objectName: "core-state"
        visible: !control.core.connected || control.core.connecting
        text: control.core.connecting ? qsTrId("connecting")
            : control.core.connected ? qsTrId("connected") : qsTrId("disconnected")
        font: Theme.textFont(13, 700)
        maximumLineCount: 1
        Accessible.ignored: true
    }

    ProgressRing {
        visible: control.core.connecting
        width: 20
        height: 20
    }

    AppIcon {
        visible: !control.core.connecting
        name: control.core.connected ? "check_circle" : "restart_alt"
        color: control.core.connected ? Theme.good : Theme.onSurfaceVariant
    }
}
