import QtQuick
import Tarsil.Widgets

// While the saved login is checked.
Item {
    Column {
        anchors.centerIn: parent
        spacing: 18

        ProgressRing {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 36
            height: 36
        }

        AppText {
            objectName: "checking-login"
            text: qsTrId("checkingLoginStatus")
            color: Theme.onSurfaceVariant
        }
    }
}
