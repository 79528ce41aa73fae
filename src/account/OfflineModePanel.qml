import QtQuick
import Tarsil.Account
import Tarsil.Widgets

// Whether the program goes on without the operator, at the foot of the side bar.
SideBarTile {
    id: control

    required property OfflineModePanelController mode

    objectName: "tarsil-sidebar-offline-mode"
    text: qsTrId("offlineMode")
    detail: !mode.offline ? qsTrId("notEnabled") : mode.restoring ? qsTrId("restoringOnline") : qsTrId("offlineModeEnabled")
    accent: mode.offline ? Theme.waiting : "transparent"
    icon.name: "wifi_off"
    busy: mode.busy
    isOn: mode.offline
    onClicked: mode.toggleOfflineModeWithConfirm()

    AppSwitch {
        implicitWidth: 36
        implicitHeight: 22
        value: control.mode.offline
        focusPolicy: Qt.NoFocus
        Accessible.ignored: true
        onToggled: control.clicked()
    }
}
