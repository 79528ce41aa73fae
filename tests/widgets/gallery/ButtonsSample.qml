import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

GalleryPage {
    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "FilledButton"
            use: "The next step: one to a panel or dialog. A page's main action is large."

            WrapRow {
                Layout.fillWidth: true

                FilledButton { text: qsTrId("confirm") }
                FilledButton {
                    text: qsTrId("checkUpdate")
                    icon.name: "refresh"
                }
                FilledButton {
                    text: qsTrId("checkUpdate")
                    busy: true
                }
                FilledButton {
                    text: qsTrId("save")
                    enabled: false
                }
                FilledButton {
                    text: qsTrId("delete")
                    dangerous: true
                }
            }
            FilledButton {
                Layout.fillWidth: true
                text: qsTrId("confirm")
                large: true
            }
        }

        Specimen {
            name: "GradientButton"
            use: "The main action of a page that sells or invites."

            GradientButton {
                Layout.fillWidth: true
                text: qsTrId("renewPlanAction")
            }
        }

        Specimen {
            name: "TonalButton"
            use: "An action that matters, beside the main one."

            WrapRow {
                Layout.fillWidth: true

                TonalButton { text: qsTrId("edit") }
                TonalButton {
                    text: qsTrId("checkUpdate")
                    busy: true
                }
            }
        }

        Specimen {
            name: "OutlinedButton"
            use: "An action that stands alone, without weight."

            WrapRow {
                Layout.fillWidth: true

                OutlinedButton { text: qsTrId("reset") }
                OutlinedButton {
                    text: qsTrId("delete")
                    dangerous: true
                }
            }
        }

        Specimen {
            name: "TextButton"
            use: "The lesser actions, such as those of a dialog."

            WrapRow {
                Layout.fillWidth: true

                TextButton { text: qsTrId("cancel") }
                TextButton {
                    text: qsTrId("logoutAccount")
                    icon.name: "logout"
                    dangerous: true
                }
            }
        }
    }

    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "IconButton"
            use: "An action that its glyph tells alone. A hint shows its name, a red dot that something new waits there."

            WrapRow {
                Layout.fillWidth: true

                IconButton {
                    icon.name: "refresh"
                    text: qsTrId("retry")
                }
                IconButton {
                    icon.name: "content_copy"
                    text: qsTrId("copy")
                    fill: Theme.tile
                }
                IconButton {
                    icon.name: "notifications"
                    text: qsTrId("announcementCenter")
                    marked: true
                }
                IconButton {
                    icon.name: "refresh"
                    text: qsTrId("retry")
                    busy: true
                }
                IconButton {
                    icon.name: "refresh"
                    text: qsTrId("retry")
                    enabled: false
                }
            }
        }

        Specimen {
            name: "PopupMenu"
            use: "More to do at a button than has room beside it, or an option to choose."

            WrapRow {
                Layout.fillWidth: true

                IconButton {
                    objectName: "menu"
                    icon.name: "more_vert"
                    text: qsTrId("more")
                    onClicked: actions.open()

                    PopupMenu {
                        id: actions

                        options: [
                            { value: "edit", text: qsTrId("edit"), icon: "edit" },
                            { value: "copy", text: qsTrId("copy"), icon: "content_copy" },
                            { value: "delete", text: qsTrId("delete"), icon: "delete", enabled: false }
                        ]
                    }
                }
                OutlinedButton {
                    objectName: "sort"
                    text: qsTrId("sort")
                    icon.name: "sort"
                    onClicked: order.open()

                    PopupMenu {
                        id: order

                        options: [
                            { value: "none", text: qsTrId("defaultText") },
                            { value: "delay", text: qsTrId("delay") },
                            { value: "name", text: qsTrId("name") }
                        ]
                        value: "delay"
                        onChosen: choice => value = choice
                    }
                }
            }
        }

        Specimen {
            name: "CountdownButton, CopyButton"
            use: "What can be repeated only after a while. What says for a moment that it has copied."

            WrapRow {
                Layout.fillWidth: true

                CountdownButton { text: qsTrId("sendVerificationCode") }
                CountdownButton {
                    text: qsTrId("sendVerificationCode")
                    secondsLeft: 47
                }
                CopyButton { content: "203.0.113.7" }
            }
        }

        Specimen {
            name: "FloatingButton"
            use: "The one action above a list that fills its page."

            FloatingButton {
                icon.name: "add"
                text: qsTrId("add")
            }
        }

        Specimen {
            name: "ProgressRing, ProgressLine"
            use: "While something runs; with a value, how far it is."

            WrapRow {
                Layout.fillWidth: true

                ProgressRing {}
                ProgressRing {
                    value: 0.65
                    implicitWidth: 72
                    implicitHeight: 72
                }
            }

            ProgressLine {
                Layout.fillWidth: true
                value: 0.4
            }
            ProgressLine { Layout.fillWidth: true }
        }
    }
}
