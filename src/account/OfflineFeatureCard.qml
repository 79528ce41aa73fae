import QtQuick
import QtQuick.Layouts
import Tarsil.Account
import Tarsil.Widgets

// In place of what only the operator can tell, while the program works without him.
Panel {
    id: root

    required property OfflineModePanelController mode

    objectName: "offline-feature-panel"
    Layout.alignment: Qt.AlignCenter
    Layout.maximumWidth: 520

    StatusView {
        Layout.fillWidth: true
        icon: "cloud_off"
        title: qsTrId("offlineMode")
        text: qsTrId("onlineFeaturesUnavailableOffline")
        action: root.mode.restoring ? qsTrId("restoringOnline") : qsTrId("restoreOnline")
        actionName: "offline-feature-restore-button"
        actionIcon: "cloud_sync"
        actionBusy: root.mode.restoring
        news: ""  // a toast tells why it couldn't be restored
        onTriggered: root.mode.restoreOnline()
    }
}
