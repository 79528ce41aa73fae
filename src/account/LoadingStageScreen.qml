import QtQuick
import Tarsil.Account
import Tarsil.Widgets

// While the saved login is checked.
Item {
    id: root

    required property LoginPageController login

    Column {
        anchors.centerIn: parent
        spacing: 18

        ProgressRing {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 36
            height: 36
        }

        AppText {
            anchors.horizontalCenter: parent.horizontalCenter
            objectName: "checking-login"
            text: qsTrId("checkingLoginStatus")
            color: Theme.onSurfaceVariant
        }
    }

    // Who has waited so long may have a network on which nobody answers.
    TextButton {
        id: offline

        objectName: "checking-offline-button"
        anchors.horizontalCenter: parent.horizontalCenter
        y: parent.height / 2 + 64
        visible: false
        text: qsTrId("offlineEntry")
        icon.name: "wifi_off"
        busy: root.login.enteringOffline
        onClicked: root.login.continueWithLocalCache()
    }

    Timer {
        interval: 8000
        running: true
        onTriggered: offline.visible = Qt.binding(() => root.login.offlineAvailable)
    }
}
