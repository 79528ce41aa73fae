import QtQuick
import QtQuick.Layouts
import Tarsil.Dashboard
import Tarsil.Widgets

// Whose program this is, who uses it, and the quick buttons.
RowLayout {
    id: root

    required property DashboardControllers controllers

    spacing: Theme.gap

    BrandLogo { size: 42 }

    ColumnLayout {
        spacing: 1

        // The row has no room for larger text.
        AppText {
            Layout.fillWidth: true
            text: qsTrId("brandName")
            font: Theme.fontOf(13, 700)
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: 10
            maximumLineCount: 1
        }

        AppText {
            objectName: "account-email"
            Layout.fillWidth: true
            text: root.controllers.accountCentre.header.email
            font: Theme.fontOf(11, 400)
            maximumLineCount: 1
            color: Theme.onSurfaceVariant
        }
    }

    QuickButtons { controllers: root.controllers }
}
