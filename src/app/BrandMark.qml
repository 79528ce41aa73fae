import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// The program's logo, name and version.
RowLayout {
    id: root

    spacing: 10

    BrandLogo {}

    ColumnLayout {
        spacing: 4

        AppText {
            objectName: "brand-name"
            Layout.fillWidth: true
            text: qsTrId("brandName")
            font: Theme.steadyFont(14, 900)
            lineHeight: 1.05
            maximumLineCount: 2
        }

        AppText {
            objectName: "desktop-package-version"
            text: "v" + Application.version.split("+")[0]
            font: Theme.textFont(11, 400)
            color: Theme.onSurfaceVariant
        }
    }
}
