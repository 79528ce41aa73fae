import Tarsil.Account
import Tarsil.AccountCentre

// The way out of the account, at the foot of the side bar.
SideBarTile {
    required property AccountHeaderController account

    objectName: "tarsil-sidebar-logout"
    text: qsTrId("logoutAccount")
    icon.name: "logout"
    busy: account.leaving
    onClicked: account.confirmLogout()
}
