import QtQuick
import QtQuick.Layouts
import Tarsil.Account
import Tarsil.Widgets

// The way out of the account, at the foot of the side bar.
Pressable {
    id: control

    required property AccountHeaderController account

    objectName: "tarsil-sidebar-logout"
    implicitHeight: Math.max(56, implicitContentHeight + 12)
    leftPadding: 8
    rightPadding: 9
    text: qsTrId("logoutAccount")
    onClicked: account.confirmLogout()

    contentItem: RowLayout {
        spacing: 12

        Rectangle {
            implicitWidth: 38
            implicitHeight: 38
            radius: 12
            color: Theme.panel

            AppIcon {
                anchors.centerIn: parent
                name: "logout"
            }
        }

        AppText {
            Layout.fillWidth: true
            text: control.text
            font: Theme.steadyFont(13, 600)
            maximumLineCount: 2
            Accessible.ignored: true
        }
    }

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        color: Theme.tile
    }
}
