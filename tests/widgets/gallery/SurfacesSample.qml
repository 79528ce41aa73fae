import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

GalleryPage {
    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "CommonCard"
            use: "A card that is pressed as a whole."

            CommonCard {
                Layout.fillWidth: true
                text: qsTrId("networkSpeed")
                icon.name: "speed"
                padding: 16
                contentItem: AppText { text: "plain" }
            }
            CommonCard {
                Layout.fillWidth: true
                filled: true
                selected: true
                padding: 16
                Accessible.name: qsTrId("networkSpeed")
                contentItem: AppText { text: "filled, selected" }
            }
        }

        Specimen {
            name: "OutlinedSettingsCard"
            use: "A part of a panel that belongs together."

            OutlinedSettingsCard {
                AppText {
                    Layout.fillWidth: true
                    text: qsTrId("advancedSettingsSubtitle")
                    lineHeight: Theme.lineHeight
                }
            }
        }
    }

    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "FactRow"
            use: "What something is called, and what it is. It can be marked and copied."

            FactRow { label: qsTrId("orderNumber"); value: "TS20260112093015" }
            FactRow { ruled: true; label: qsTrId("createdAt"); value: "2026-01-12 09:30" }
            FactRow { ruled: true; toRight: true; label: qsTrId("paymentMethod"); value: "Alipay" }
            FactRow {
                ruled: true
                toRight: true
                strong: true
                font: Theme.textFont(20, 800)
                ink: Theme.primary
                label: qsTrId("orderAmount")
                value: "¥1,250.00"
            }
        }

        Specimen {
            name: "StatusBadge"
            use: "A word about a state, in the colour of its meaning."

            WrapRow {
                Layout.fillWidth: true

                StatusBadge { text: qsTrId("connected"); accent: Theme.good }
                StatusBadge { text: qsTrId("connecting"); accent: Theme.waiting }
                StatusBadge { text: qsTrId("disconnected"); accent: Theme.information }
                StatusBadge { text: qsTrId("nodeBackendOffline"); accent: Theme.error }
            }
        }

        Specimen {
            name: "SettingsIconBadge"
            use: "What something is about, or where it stands."

            WrapRow {
                Layout.fillWidth: true

                SettingsIconBadge { icon: "lan"; accent: Theme.orange }
                SettingsIconBadge { flag: "🇯🇵"; accent: Theme.good }
            }
        }

        Specimen {
            name: "SoftShadow"
            use: "Below what floats; with a colour it glows."

            Rectangle {
                Layout.margins: 12
                implicitWidth: 56
                implicitHeight: 56
                radius: 28
                color: Theme.good

                SoftShadow {
                    anchors.fill: parent
                    z: -1
                    radius: 28
                    color: Theme.good
                    opacity: 0.5
                }
            }
        }

        Specimen {
            name: "AppChip"
            use: "A keyword that is pressed or removed."

            WrapRow {
                Layout.fillWidth: true

                AppChip { text: "DIRECT" }
                AppChip { text: "info"; removable: true }
            }
        }
    }
}
