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
            model: ["#795548", "#d8c0c3", "#ffff00", "#bbc9cc", "#abd397", "#08749f", "#665390"]

            ColorSwatchTile {
                required property string modelData

                objectName: "swatch-" + modelData
                swatch: modelData
                selected: root.appearance.primaryColor.valid && Qt.colorEqual(root.appearance.primaryColor, modelData)
                onClicked: root.choose(modelData)
            }
        }
    }

    actions: TextButton {
        objectName: "dialog-cancel"
        text: qsTrId("cancel")
        onClicked: root.close()
    }
}
