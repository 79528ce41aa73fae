import QtQuick
import Tarsil.Announcements
import Tarsil.Appearance
import Tarsil.Backend
import Tarsil.Commerce
import Tarsil.Dashboard
import Tarsil.Widgets

// At hand on the first page: how the program speaks and looks, and whether its servers answer.
Row {
    id: root

    required property DashboardControllers controllers

    AppearancePopups {
        id: popups

        appearance: root.controllers.accountCentre.appearance
    }

    SubscriptionStatusIndicator {
        anchors.verticalCenter: parent.verticalCenter
        status: root.controllers.accountCentre.commerce.planStatus
    }

    ApiStatusButton {
        implicitWidth: 32
        status: root.controllers.apiStatus
    }

    QuickButton {
        id: language

        objectName: "tarsil-mobile-language"
        icon.name: "translate"
        text: qsTrId("language")
        onClicked: popups.openLanguages(language)
    }

    QuickButton {
        id: theme

        objectName: "tarsil-mobile-theme"
        icon.name: "palette"
        text: qsTrId("theme")
        onClicked: popups.openThemes(theme)
    }

    QuickButton {
        objectName: "tarsil-mobile-support"
        icon.name: "headset_mic"
        text: qsTrId("onlineSupport")
        onClicked: root.controllers.accountCentre.support.chat.openSupportChatSheet()
    }

    AnnouncementsButton {
        implicitWidth: 32
        compact: true
        announcements: root.controllers.accountCentre.announcements.announcements
    }

    // Narrow, or the brand would be cut off.
    component QuickButton: IconButton { implicitWidth: 32 }
}
