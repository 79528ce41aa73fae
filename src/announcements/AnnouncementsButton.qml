import Tarsil.Account
import Tarsil.Announcements

// Opens all that the operator has announced.
HeaderButton {
    required property AnnouncementPresenter announcements

    objectName: "tarsil-mobile-announcements"
    icon.name: "notifications_none"
    text: qsTrId("announcementTooltip")
    busy: announcements.opening
    onClicked: announcements.open()
}
