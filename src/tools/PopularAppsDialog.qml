pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Tools
import Tarsil.Widgets

// Useful clients and websites.
AppDialogFrame {
    id: root

    required property ToolboxController toolbox

    objectName: "popular-apps-dialog"
    maximumWidth: 608
    title: qsTrId("popularApps")

    GridLayout {
        id: grid

        readonly property bool narrow: width < 440 * Theme.scale
        readonly property real cell: (width - 12) / 2

        Layout.fillWidth: true
        columns: narrow ? 1 : 2
        columnSpacing: 12
        rowSpacing: 12

        Repeater {
            model: root.toolbox.apps

            WebsiteTile {
                id: tile

                required property var modelData

                objectName: "popular-app-" + modelData.name
                Layout.preferredWidth: 1
                Layout.preferredHeight: grid.narrow ? implicitHeight : grid.cell / 2.4
                text: modelData.name
                onClicked: root.toolbox.openLink(modelData.address)

                ServiceLogo { brand: tile.modelData.brand; size: 44 }
            }
        }
    }

    actions: FilledButton {
        objectName: "popular-apps-close"
        text: qsTrId("closeAction")
        onClicked: root.close()
    }
}
