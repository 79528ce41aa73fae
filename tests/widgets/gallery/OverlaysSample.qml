import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// What opens above a page; each has its button.
PageStack {
    id: pages

    initialItem: Item {
        AdvancedSample {
            anchors.fill: parent
            anchors.topMargin: buttons.height + 18
        }

        Panel {
            id: buttons

            x: 18
            y: 18
            width: parent.width - 36

            WrapRow {
                Layout.fillWidth: true

                TonalButton {
                    objectName: "question"
                    text: "Question"
                    onClicked: question.open()
                }
                TonalButton {
                    objectName: "text"
                    text: "Text"
                    onClicked: text.open()
                }
                TonalButton {
                    objectName: "options"
                    text: "Options"
                    onClicked: options.open()
                }
                TonalButton {
                    id: opener

                    objectName: "popup"
                    text: "Popup"
                    onClicked: popup.open()
                }
                TonalButton {
                    objectName: "sheet"
                    text: "Sheet"
                    onClicked: sheet.open()
                }
                TonalButton {
                    objectName: "side"
                    text: "Side sheet"
                    onClicked: pages.showSheet(details, {})
                }
            }
        }
    }

    ConfirmationDialog {
        id: question

        title: qsTrId("delete")
        message: qsTrId("deleteTip").arg(qsTrId("rule"))
    }

    TextInputDialog {
        id: text

        title: qsTrId("mixedPort")
        value: "17981"
        defaultValue: "17980"
    }

    OptionsPickerDialog {
        id: options

        title: qsTrId("colorSchemes")
        options: [
            qsTrId("tonalSpotScheme"),
            qsTrId("fidelityScheme"),
            qsTrId("monochromeScheme"),
            qsTrId("neutralScheme"),
            qsTrId("vibrantScheme"),
            qsTrId("expressiveScheme"),
            qsTrId("contentScheme"),
            qsTrId("rainbowScheme"),
            qsTrId("fruitSaladScheme")
        ]
        selected: 6
    }

    AnchoredPopup {
        id: popup

        opener: opener

        ThemeOptions {}
    }

    BottomSheet {
        id: sheet

        ThemeOptions {}
    }

    Component {
        id: details

        SheetFrame {
            title: qsTrId("connection")

            EmptyStateView {
                anchors.fill: parent
                message: qsTrId("nullTip").arg(qsTrId("logs"))

                DataEmptyIllustration {}
            }
        }
    }

    component ThemeOptions: ColumnLayout {
        Layout.fillWidth: true
        Layout.margins: 12
        spacing: 0

        SettingsOptionRow {
            icon.name: "brightness_auto"
            text: qsTrId("auto")
            selected: true
        }
        SettingsOptionRow {
            icon.name: "light_mode"
            text: qsTrId("light")
        }
        SettingsOptionRow {
            icon.name: "dark_mode"
            text: qsTrId("dark")
        }
    }
}
