import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// What the store is, and which kinds of goods it shows. They share a line where both fit. The sizes are given by hand:
// nested layouts keep the height that a text had in a narrow window.
Item {
    id: root

    required property string subtitle
    required property bool compact
    required property bool offline
    required property bool busy
    required property string kind
    readonly property bool isOneLine: kinds.wholeWidth + 44 + 420 * Theme.scale <= width

    signal kindChosen(kind: string)
    signal refresh

    Layout.fillWidth: true
    implicitHeight: offline ? titles.height
        : isOneLine ? Math.max(titles.height, tools.y + tools.height) : tools.y + tools.height

    Column {
        id: titles

        width: root.isOneLine && !root.offline ? tools.x - 12 : root.width
        spacing: 2

        UnbrokenText {
            width: parent.width
            text: qsTrId("solvaMall")
            full: root.compact ? Theme.pageTitleCompact : Theme.pageTitle
            Accessible.role: Accessible.Heading
        }

        Item {
            width: parent.width
            height: words.height

            AppIcon {
                name: "verified_user"
                size: 18
                color: Theme.primary
            }

            AppText {
                id: words

                x: 24
                width: parent.width - x
                text: root.subtitle
                font: Theme.pageSubtitle
                color: Theme.onSurfaceVariant
            }
        }
    }

    Item {
        id: tools

        x: root.width - width
        y: root.isOneLine ? 12 : titles.height + Theme.rowGap
        width: root.isOneLine ? kinds.wholeWidth + 46 : root.width
        height: kinds.height
        visible: !root.offline

        ChoiceChips {
            id: kinds

            objectName: "tarsil-plan-type-filter"
            width: parent.width - 44
            sidePadding: 12
            options: [
                { value: "all", text: qsTrId("allPlans"), icon: "all_inclusive", name: "plan-type-all" },
                { value: "recurring", text: qsTrId("recurringPlans"), icon: "autorenew", name: "plan-type-recurring" },
                { value: "oneTime", text: qsTrId("oneTimePlans"), icon: "event_available", name: "plan-type-one-time" },
                { value: "partner", text: qsTrId("solvaOverseasAccounts"), icon: "public", name: "plan-type-partner" }
            ]
            value: root.kind
            onChosen: value => root.kindChosen(value)
        }

        IconButton {
            objectName: "plans-refresh"
            anchors.right: parent.right
            size: 36
            icon.name: "refresh"
            text: qsTrId("refreshNodes")
            busy: root.busy
            onClicked: root.refresh()
        }
    }
}
