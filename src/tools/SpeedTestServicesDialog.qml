pragma ComponentBehavior: Bound

import QtQuick
import Tarsil.Tools
import Tarsil.Widgets

// Websites that measure the speed.
AppDialogFrame {
    id: root

    required property ToolboxController toolbox

    objectName: "speed-test-dialog"
    maximumWidth: 760
    icon: "speed"
    accent: Theme.blue
    title: qsTrId("speedTest")
    spacing: 12

    Repeater {
        model: root.toolbox.speedTests

        WebsiteTile {
            required property var modelData

            objectName: "speed-test-" + modelData.name
            text: modelData.name
            description: modelData.provider
            onClicked: root.toolbox.openLink(modelData.address)

            SettingsIconBadge { icon: "speed"; accent: Theme.blue; size: 44 }
        }
    }
}
