pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Appearance
import Tarsil.Widgets

// The seed colour of the theme: the system's own, or one of a few.
AppDialogFrame {
    id: root

    required property AppearanceController appearance
    // Never set, and so no valid colour: it stands for the system's own.
    property color none

    function choose(color: color) {
        root.appearance.setPrimaryColor(color)
        root.close()
    }

    objectName: "theme-color-dialog"
    title: qsTrId("themeColor")
    subtitle: qsTrId("themeDesc")
    icon: "palette"
    maximumWidth: 820

    Flow {
        Layout.fillWidth: true
        Layout.bottomMargin: 12
        spacing: 20

        ColorSwatchTile {
            objectName: "swatch-default"
            text: qsTrId("defaultText")
            swatch: root.appearance.defaultColor
            selected: !root.appearance.primaryColor.valid
            onClicked: root.choose(root.none)
        }

        Repeater {
            model: [
                { color: "#795548", name: qsTrId("colorBrown") },
                { color: "#d8c0c3", name: qsTrId("colorPink") },
                { color: "#ffff00", name: qsTrId("colorYellow") },
                { color: "#bbc9cc", name: qsTrId("colorGray") },
                { color: "#abd397", name: qsTrId("colorGreen") },
                { color: "#08749f", name: qsTrId("colorBlue") },
                { color: "#665390", name: qsTrId("colorPurple") }
            ]

            ColorSwatchTile {
                required property var modelData

                objectName: "swatch-" + modelData.color
                text: modelData.name
                swatch: modelData.color
                selected: root.appearance.primaryColor.valid && Qt.colorEqual(root.appearance.primaryColor, swatch)
                onClicked: root.choose(swatch)
            }
        }
    }

    actions: TextButton {
        objectName: "dialog-cancel"
        text: qsTrId("cancel")
        onClicked: root.close()
    }
}
