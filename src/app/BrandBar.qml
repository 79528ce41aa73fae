import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// The program's mark, name and version.
RowLayout {
    id: root

    height: 56
    spacing: 12

    Rectangle {
        implicitWidth: 36
        implicitHeight: 36
        radius: 10
        color: Theme.primaryContainer

        ShieldMark {
            anchors.centerIn: parent
            width: 20
            height: 20
            color: Theme.onPrimaryContainer
        }
    }

    AppText {
        objectName: "brand-name"
        Layout.fillWidth: true
        text: qsTrId("brandName")
        font: Theme.textFont(16, 800)
        maximumLineCount: 1
    }

    AppText {
        objectName: "app-version"
        text: "v" + Application.version
        font: Theme.description
        color: Theme.onSurfaceVariant
    }
}
