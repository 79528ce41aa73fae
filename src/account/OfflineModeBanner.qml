import QtQuick
import QtQuick.Layouts
import Tarsil.Account
import Tarsil.Widgets

// Above all pages while the program works without the operator. In a narrow window the button stands below the text.
Item {
    id: root

    required property OfflineModePanelController mode
    readonly property bool narrow: width < 560

    objectName: "offline-mode-banner"
    visible: implicitHeight > 0
    implicitHeight: mode.offline ? box.height + 20 : 0
    clip: true

    Behavior on implicitHeight { NumberAnimation { duration: Theme.changeTime; easing.type: Easing.OutCubic } }

    Rectangle {
        id: box

        x: Theme.pageSide(root.width)
        y: 12
        width: parent.width - 2 * x
        height: content.implicitHeight + 16
        radius: Theme.radius
        color: Theme.faint(Theme.waiting)

        GridLayout {
            id: content

            anchors.verticalCenter: parent.verticalCenter
            x: 14
            width: parent.width - 20
            columns: root.narrow ? 2 : 3
            columnSpacing: 12
            rowSpacing: 0

            AppIcon {
                name: "wifi_off"
                color: Theme.waiting
            }

            AppText {
                Layout.fillWidth: true
                text: qsTrId("offlineModeBanner")
                font: Theme.textFont(13, 500)
                maximumLineCount: 4
            }

            TextButton {
                objectName: "offline-banner-restore-button"
                Layout.column: root.narrow ? 1 : 2
                Layout.row: root.narrow ? 1 : 0
                Layout.leftMargin: root.narrow ? -14 : 0
                text: root.mode.restoring ? qsTrId("restoringOnline") : qsTrId("restoreOnline")
                busy: root.mode.restoring
                onClicked: root.mode.restoreOnline()
            }
        }
    }
}
