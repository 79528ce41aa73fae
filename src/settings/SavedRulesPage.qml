import QtQuick
import QtQuick.Layouts
import Tarsil.Settings
import Tarsil.Widgets

// The user's own rules, from the first that is tried to the last.
FocusScope {
    id: page

    required property SavedRulesController rules
    readonly property bool compact: width < 1050
    readonly property bool narrow: width < 700

    // A new rule comes first.
    Connections {
        target: page.rules.rules

        function onRowsInserted(parent, first) {
            if (first === 0) Qt.callLater(list.positionViewAtBeginning) // qmllint disable
        }
    }

    PageHeader {
        id: head

        width: parent.width
        title: qsTrId("realTimeConnections")
        subtitle: qsTrId("realTimeConnectionsSubtitle")
        mark: "verified_user"

        picture: ShieldMark {
            x: parent.width - width - (page.narrow ? 14 : 60)
            y: (parent.height - height) / 2 + 12
            width: page.narrow ? 116 : 150
            height: width
            stroke: 1.6
            color: Theme.primary
            opacity: 0.1
        }
    }

    Panel {
        x: Theme.pageSide(page.width)
        y: head.height + (page.narrow ? 14 : Theme.panelGap)
        width: parent.width - 2 * x
        height: parent.height - y - (page.narrow ? 8 : 28)
        bottomPadding: 1
        stretched: true

        // After the first rule was added, or the last one deleted.
        NextStop { next: titleRow }

        AdvancedSettingsCardHeader {
            id: titleRow

            icon.name: "rule_folder"
            text: qsTrId("savedRules")
            description: qsTrId("savedRulesOrderHint")

            IconButton {
                objectName: page.compact ? "add-saved-rule" : ""
                visible: page.compact
                size: 44
                icon.name: "add"
                text: qsTrId("addRule")
                ink: Theme.primary
                fill: Theme.secondaryContainer
                enabled: page.rules.ready && !page.rules.loading
                busy: page.rules.busy
                onClicked: page.rules.addRule()
            }

            FilledButton {
                objectName: page.compact ? "" : "add-saved-rule"
                visible: !page.compact
                icon.name: "add"
                text: qsTrId("addRule")
                enabled: page.rules.ready && !page.rules.loading
                busy: page.rules.busy
                onClicked: page.rules.addRule()
            }
        }

        Divider { Layout.fillWidth: true }

        RuleScopeNote {
            visible: page.rules.ready && !page.narrow
            rules: page.rules
        }

        Item {
            Layout.fillWidth: true
            Layout.fillHeight: true

            SavedRulesStatus {
                anchors.fill: parent
                visible: list.count === 0
                rules: page.rules
            }

            // qmllint disable unqualified
            ReorderList {
                id: list

                objectName: "saved-rules-list"
                anchors.fill: parent
                visible: count > 0
                spacing: Theme.gap
                bottomMargin: 20
                model: page.rules.rules
                onMoved: (from, to) => page.rules.reorder(from, to)

                // Beside a narrow list it would take the room of the rules.
                header: Item {
                    width: list.width
                    implicitHeight: page.narrow ? scopeNote.implicitHeight + Theme.rowGap : 0
                    visible: page.narrow
                    // It comes above the first rule, out of sight.
                    onHeightChanged: if (list.headerItem && list.contentY <= 0) list.positionViewAtBeginning()

                    RuleScopeNote {
                        id: scopeNote

                        x: list.reach
                        width: parent.width - 2 * x
                        rules: page.rules
                    }
                }
                delegate: SavedRuleTile {
                    rules: page.rules
                    compact: page.compact
                }
            }
            // qmllint enable unqualified

            EdgeFades {
                anchors.leftMargin: list.reach
                target: list
                ground: Theme.panel
            }
        }
    }
}
