pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Commerce
import Tarsil.Widgets

// A plan, its price for the chosen period, and what it holds.
Rectangle {
    id: root

    required property PlanCatalogController catalog
    required property var plan
    readonly property color accent: plan.isOneTime ? "#FF7B9C" : Theme.primary
    readonly property real tileScale: Math.max(1, Math.min(2, Theme.scale))

    component Figure: Rectangle {
        id: tile

        required property string icon
        required property string value
        required property string label
        property color accent: Theme.primary

        Layout.fillWidth: true
        Layout.preferredWidth: 1
        implicitHeight: 92 * root.tileScale
        radius: Theme.radius
        color: Theme.tile
        Accessible.role: Accessible.StaticText
        Accessible.name: `${label} ${value}`

        Column {
            anchors.centerIn: parent
            width: parent.width - 12
            spacing: 3

            AppIcon {
                anchors.horizontalCenter: parent.horizontalCenter
                name: tile.icon
                size: 22
                color: tile.accent
            }

            UnbrokenText {
                width: parent.width
                text: tile.value
                full: Theme.textFont(15, 900)
                horizontalAlignment: Text.AlignHCenter
                maximumLineCount: 2
                Accessible.ignored: true
            }

            UnbrokenText {
                width: parent.width
                text: tile.label
                full: Theme.textFont(10, 500)
                color: Theme.onSurfaceVariant
                horizontalAlignment: Text.AlignHCenter
                maximumLineCount: 1
                Accessible.ignored: true
            }
        }
    }

    // A word beside the price, on its line.
    component Beside: AppText {
        y: amount.y + amount.baselineOffset - baselineOffset
        visible: root.plan.amount !== ""
    }

    objectName: `tarsil-plan-${plan.id}`
    implicitHeight: 590
    radius: Theme.panelRadius
    color: Theme.panel

    SoftShadow {
        anchors.fill: parent
        z: -1
        radius: root.radius
        opacity: Theme.panelShadowOpacity
    }

    // A strip of the accent, cut by the card's round corners.
    Item {
        width: parent.width
        height: 12
        clip: true

        Rectangle {
            width: parent.width
            height: root.height
            radius: root.radius
            gradient: Gradient {
                orientation: Gradient.Horizontal
                GradientStop { position: 0; color: root.accent }
                GradientStop { position: 1; color: Qt.alpha(root.accent, 0.3) }
            }
        }
    }

    Rectangle {
        anchors.fill: parent
        radius: root.radius
        color: "transparent"
        border.width: root.plan.isCurrent ? 2 : 1
        border.color: root.plan.isCurrent ? Theme.primary : Theme.line
    }

    StatusBadge {
        id: badge

        x: parent.width - width - 20
        y: 30
        visible: root.plan.isCurrent
        text: qsTrId("currentPlanLabel")
        accent: Theme.primary
    }

    ColumnLayout {
        anchors.fill: parent
        anchors.margins: 20
        anchors.topMargin: 28
        spacing: 0

        AppIcon {
            Layout.alignment: badge.visible && badge.width > root.width / 2 - 48 ? Qt.AlignLeft : Qt.AlignHCenter
            name: root.plan.isOneTime ? "event_available" : "calendar_month"
            size: 34
            color: root.accent
        }

        UnbrokenText {
            Layout.topMargin: 6
            Layout.fillWidth: true
            text: root.plan.name
            full: Theme.textFont(23, 900)
            horizontalAlignment: Text.AlignHCenter
            maximumLineCount: 4
            Accessible.role: Accessible.Heading
        }

        PlanPeriodChips {
            Layout.topMargin: 8
            Layout.fillWidth: true
            plan: root.plan.name
            periods: root.plan.periods
            period: root.plan.period
            onChosen: period => root.catalog.choosePeriod(root.plan.id, period)
        }

        Row {
            Layout.topMargin: 8
            Layout.alignment: Qt.AlignHCenter

            Beside {
                id: currency

                text: qsTrId("¥")
                font: Theme.textFont(18, 700)
                color: Theme.primary
                rightPadding: 3
            }

            UnbrokenText {
                id: amount

                objectName: `tarsil-plan-${root.plan.id}-price`
                room: root.width - 40 - currency.width - period.width
                text: root.plan.amount || qsTrId("freeLabel")
                full: Theme.textFont(root.plan.amount ? 42 : 36, 800)
                color: Theme.primary
            }

            Beside {
                id: period

                text: "/ " + root.plan.periodText
                font: Theme.textFont(13, 500)
                color: Theme.onSurfaceVariant
                leftPadding: 8
            }
        }

        RowLayout {
            Layout.topMargin: 16
            spacing: Theme.gap

            Figure {
                icon: "water_drop"
                value: root.plan.traffic
                label: qsTrId("planTrafficLabel")
            }

            Figure {
                icon: "speed"
                value: root.plan.speed
                label: qsTrId("planSpeedLabel")
            }

            Figure {
                icon: "smartphone"
                value: root.plan.devices
                label: qsTrId("planDevicesLabel")
                accent: Theme.dark ? "#4BE29B" : "#16B96B"
            }
        }

        Rectangle {
            Layout.topMargin: Theme.rowGap
            Layout.fillWidth: true
            Layout.fillHeight: true
            radius: Theme.radius
            color: Theme.tile

            ScrollColumn {
                id: words

                anchors.fill: parent
                anchors.margins: 6
                margin: 8

                HtmlView {
                    Layout.fillWidth: true
                    html: root.plan.description
                    base: root.catalog.base
                    size: 12
                    ink: Theme.onSurfaceVariant
                    paragraphGap: 6
                    itemGap: 4
                    onLinkChosen: address => root.catalog.openLink(address)
                }
            }

            EdgeFades {
                target: words
                ground: parent.color
            }
        }

        FilledButton {
            objectName: `tarsil-plan-${root.plan.id}-buy`
            Layout.topMargin: 14
            Layout.fillWidth: true
            implicitHeight: 46
            enabled: root.plan.isForSale
            // Read, though not pressed: the words aren't faded with their ground.
            opacity: 1
            text: root.plan.isSoldOut ? qsTrId("soldOut") : qsTrId("buyNow")
            Accessible.name: `${text} ${root.plan.name}`
            Accessible.description: root.plan.amount ? `${currency.text}${root.plan.amount}, ${root.plan.periodText}`
                : amount.text
            fill: Qt.alpha(root.plan.isOneTime ? root.accent : Theme.dark ? Theme.primaryContainer : Theme.primary,
                           enabled ? 1 : Theme.disabledOpacity)
            // Many colours that a user may choose are pale as a ground in the dark theme.
            ink: enabled && Theme.dark && !root.plan.isOneTime ? Theme.onPrimaryContainer : "white"
            onClicked: root.catalog.buyPlan(root.plan.id)
        }
    }
}
