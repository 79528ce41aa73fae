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
                    objectName: "many"
                    text: "2000 options"
                    onClicked: many.open()
                }
                TonalButton {
                    objectName: "tool"
                    text: "Tool"
                    onClicked: tool.open()
                }
                TonalButton {
                    objectName: "stages"
                    text: "Stages"
                    onClicked: stages.open()
                }
                TonalButton {
                    objectName: "progress"
                    text: "Progress"
                    onClicked: progress.open()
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
                TonalButton {
                    objectName: "wide"
                    text: "Wide sheet"
                    onClicked: wide.show(details, {})
                }
                TonalButton {
                    objectName: "adaptive"
                    text: "Adaptive sheet"
                    onClicked: adaptive.show(details, {})
                }
            }

            OpenPageListItem {
                Layout.fillWidth: true
                icon.name: "lan"
                text: "Page"
                pages: pages
                page: details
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
            { value: "tonalSpot", text: qsTrId("tonalSpotScheme") },
            { value: "fidelity", text: qsTrId("fidelityScheme") },
            { value: "monochrome", text: qsTrId("monochromeScheme") },
            { value: "neutral", text: qsTrId("neutralScheme") },
            { value: "vibrant", text: qsTrId("vibrantScheme") },
            { value: "expressive", text: qsTrId("expressiveScheme") },
            { value: "content", text: qsTrId("contentScheme") },
            { value: "rainbow", text: qsTrId("rainbowScheme") },
            { value: "fruitSalad", text: qsTrId("fruitSaladScheme") }
        ]
        value: "content"
    }

    OptionsPickerDialog {
        id: many

        title: qsTrId("more")
        options: Array.from({ length: 2000 }, (_, place) => ({ value: place, text: "Option " + place }))
        value: 1200
    }

    AppDialogFrame {
        id: tool

        title: qsTrId("streamingUnlockTest")
        subtitle: qsTrId("streamingUnlockTestDescription")
        icon: "movie"
        accent: Theme.violet
        maximumWidth: 780

        Repeater {
            model: 30

            AdvancedSettingsControlRow {
                required property int index

                icon.name: "public"
                text: "Service " + index
                description: qsTrId("connected")

                IconButton {
                    icon.name: "refresh"
                    text: qsTrId("retry")
                }
            }
        }

        otherActions: TextButton { text: qsTrId("reset") }
        actions: [
            TextButton {
                text: qsTrId("closeAction")
                onClicked: tool.close()
            },
            FilledButton { text: qsTrId("testAll") }
        ]
    }

    StageDialog {
        id: stages

        title: qsTrId("paymentMethod")
        stage: "edit"
        maximumWidth: 560
        onLeft: close()

        AppTextField {
            Layout.fillWidth: true
            label: qsTrId("email")
        }

        foot: FilledButton {
            Layout.fillWidth: true
            large: true
            text: qsTrId("confirm")
            onClicked: stages.stage = "review"
        }
    }

    ProgressDialog {
        id: progress

        message: qsTrId("syncingCurrentNodeForModeSwitch")
        onOpened: enough.start()

        Timer {
            id: enough

            interval: 3000
            onTriggered: progress.close()
        }
    }

    AnchoredPopup {
        id: popup

        opener: opener

        ThemeOptions {}
    }

    SideSheet {
        id: wide

        maximumWidth: 900
        inset: 16
        blurred: false
        shade: 0.48
    }

    AdaptiveSheet { id: adaptive }

    BottomSheet {
        id: sheet

        ThemeOptions {}
    }

    Component {
        id: details

        SheetFrame {
            title: qsTrId("connection")

            StatusView {
                anchors.fill: parent
                title: qsTrId("nullTip").arg(qsTrId("logs"))

                DataEmptyIllustration {}
            }
        }
    }

    component ThemeOptions: ChoiceRows {
        options: [
            { value: "auto", text: qsTrId("auto"), icon: "brightness_auto" },
            { value: "light", text: qsTrId("light"), icon: "light_mode" },
            { value: "dark", text: qsTrId("dark"), icon: "dark_mode" }
        ]
        value: "auto"
        onChosen: choice => value = choice
    }
}
