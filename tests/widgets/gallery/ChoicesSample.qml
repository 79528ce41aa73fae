import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

GalleryPage {
    id: page

    readonly property var modes: [
        { value: "rule", text: qsTrId("rule") },
        { value: "global", text: qsTrId("global") },
        { value: "direct", text: qsTrId("direct") }
    ]
    property string mode: "global"

    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "AppSwitch"
            use: "On or off, at once. Usually at the end of a row. It only asks: what is refused stays as it was."

            WrapRow {
                Layout.fillWidth: true

                AppSwitch {
                    text: "on"
                    value: true
                    onToggled: on => value = on
                }
                AppSwitch { text: "off, refused" }
                AppSwitch {
                    text: "disabled"
                    value: true
                    enabled: false
                }
            }
        }

        Specimen {
            name: "LabelledCheckbox"
            use: "Yes or no, in a form that is sent later."

            LabelledCheckbox {
                text: qsTrId("rememberMe")
                value: true
                onToggled: on => value = on
            }
            LabelledCheckbox { text: qsTrId("automaticLogin") }
        }

        Specimen {
            name: "ColorSwatchTile"
            use: "A colour to choose."

            WrapRow {
                Layout.fillWidth: true
                spacing: 20

                ColorSwatchTile { swatch: "#08749f"; selected: true }
                ColorSwatchTile { swatch: "#ffff00"; selected: true }
                ColorSwatchTile { swatch: "#795548" }
            }
        }
    }

    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "ChoiceChips"
            use: "One of two to six short options that are all seen."

            ChoiceChips {
                Layout.fillWidth: true
                options: page.modes
                value: page.mode
                onChosen: value => page.mode = value
            }
        }

        Specimen {
            name: "SegmentedButton"
            use: "The same for two to four that belong together like the faces of one thing. Segments can also be independent."

            SegmentedButton {
                Layout.fillWidth: true
                options: page.modes
                value: page.mode
                onChosen: value => page.mode = value
            }
            SegmentedButton {
                options: [
                    { value: "rule", text: qsTrId("rule"), icon: "rule" },
                    { value: "tun", text: qsTrId("tun"), icon: "account_tree" }
                ]
                value: ["rule", "tun"]
                onChosen: choice => value = value.includes(choice) ? value.filter(one => one !== choice) : [...value, choice]
            }
        }

        Specimen {
            name: "ChoiceRows"
            use: "The same under each other, in a quick panel or popup."

            ChoiceRows {
                options: page.modes
                value: page.mode
                onChosen: value => page.mode = value
            }
        }

        Specimen {
            name: "DropDown"
            use: "One of several options, as a field of a form."

            DropDown {
                Layout.fillWidth: true
                label: qsTrId("mode")
                options: page.modes
                value: page.mode
                onChosen: value => page.mode = value
            }
        }
    }
}
