import QtQuick
import QtQuick.Controls
import QtQuick.Layouts
import Tarsil.Model
import Tarsil.Widgets

// Buttons, fields, choices and marks in their states.
Flickable {
    id: page

    readonly property bool compact: width < 700

    contentHeight: columns.height + 56
    ScrollBar.vertical: ThinScrollbar {}

    GridLayout {
        id: columns

        x: page.compact ? 14 : 28
        y: 20
        width: page.width - 2 * x
        columns: page.compact ? 1 : 2
        rowSpacing: Theme.panelGap
        columnSpacing: Theme.panelGap

        Panel {
            Layout.alignment: Qt.AlignTop

            AdvancedSettingsCardHeader {
                icon: "touch_app"
                accent: Theme.blue
                title: qsTrId("advancedSettings")
                description: qsTrId("advancedSettingsSubtitle")
            }

            WrapRow {
                Layout.fillWidth: true

                FilledButton { text: qsTrId("confirm") }
                TonalButton { text: qsTrId("edit") }
                OutlinedButton { text: qsTrId("reset") }
                TextButton { text: qsTrId("cancel") }
            }

            WrapRow {
                Layout.fillWidth: true

                FilledButton {
                    text: qsTrId("checkUpdate")
                    icon.name: "refresh"
                }
                TonalButton {
                    text: qsTrId("checkUpdate")
                    busy: true
                }
                FilledButton {
                    text: qsTrId("delete")
                    enabled: false
                }
            }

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
                AppSwitch { text: "on"; checked: true }
                AppSwitch { text: "off" }
                AppSwitch { text: "disabled"; checked: true; enabled: false }
                ProgressRing {}
                ProgressRing { value: 0.65; implicitWidth: 40; implicitHeight: 40 }
            }

            ProgressLine { Layout.fillWidth: true; value: 0.4 }
            ProgressLine { Layout.fillWidth: true }

            WrapRow {
                Layout.fillWidth: true

                StatusBadge { text: qsTrId("connected"); accent: Theme.good }
                StatusBadge { text: qsTrId("connecting"); accent: Theme.waiting }
                StatusBadge { text: qsTrId("disconnected"); accent: Theme.information }
                StatusBadge { text: qsTrId("nodeBackendOffline"); accent: Theme.error }
            }

            LabelledCheckbox { text: qsTrId("rememberMe"); checked: true }
            LabelledCheckbox { text: qsTrId("automaticLogin") }

            ChoiceChips {
                Layout.fillWidth: true
                options: [
                    { value: CoreSettings.Mode.rule, text: qsTrId("rule") },
                    { value: CoreSettings.Mode.global, text: qsTrId("global") },
                    { value: CoreSettings.Mode.direct, text: qsTrId("direct") }
                ]
                value: CoreSettings.Mode.global
            }

            WrapRow {
                Layout.fillWidth: true

                AppChip { text: "DIRECT" }
                AppChip { text: "info"; type: Looks.ChipType.remove }
            }
        }

        Panel {
            Layout.alignment: Qt.AlignTop

            AdvancedSettingsCardHeader {
                icon: "edit"
                accent: Theme.orange
                title: qsTrId("value")
            }

            AppTextField {
                Layout.fillWidth: true
                label: qsTrId("email")
                text: "name@example.com"
                focus: true
            }

            AppTextField {
                Layout.fillWidth: true
                placeholderText: qsTrId("search")
                error: qsTrId("emptyTip").arg(qsTrId("value"))
            }

            PasswordField {
                Layout.fillWidth: true
                label: qsTrId("password")
                text: "secret"
            }

            AppTextArea {
                Layout.fillWidth: true
                label: qsTrId("content")
                text: qsTrId("advancedSettingsSubtitle") + " " + qsTrId("advancedSettingsSubtitle")
            }

            DropDown {
                Layout.fillWidth: true
                label: qsTrId("mode")
                model: ["gVisor", "System", "Mixed"]
                currentIndex: 1
            }

            RowLayout {
                spacing: 20

                ColorSwatchTile { swatch: "#08749f"; selected: true }
                ColorSwatchTile { swatch: "#ffff00"; selected: true }
                ColorSwatchTile { swatch: "#795548" }
            }

            CommonCard {
                Layout.fillWidth: true
                text: qsTrId("networkSpeed")
                icon.name: "speed"
                padding: 16
                contentItem: AppText { text: "plain" }
            }

            CommonCard {
                Layout.fillWidth: true
                type: Looks.CommonCardType.filled
                selected: true
                padding: 16
                Accessible.name: qsTrId("networkSpeed")
                contentItem: AppText { text: "filled, selected" }
            }
        }
    }
}
