import QtQuick
import QtQuick.Layouts
import Tarsil.Store
import Tarsil.Widgets

// What can be bought: what it is, how it comes, what it costs.
Panel {
    id: root

    required property var product
    required property SolvaStoreHomeController home

    objectName: "solva-spec-" + product.id
    stretched: true
    padding: 22
    spacing: 0

    // A layout would keep the height that the name had in a narrow card.
    Item {
        Layout.fillWidth: true
        implicitHeight: Math.max(badge.height, title.height)

        Rectangle {
            id: badge

            y: title.lineCount > 2 ? 0 : (parent.height - height) / 2
            width: 48
            height: 48
            radius: 24
            color: Theme.faint(Theme.primary)

            AppIcon {
                anchors.centerIn: parent
                name: root.product.icon
                size: 24
                color: Theme.primary
            }
        }

        AppText {
            id: title

            x: 62
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width - x
            text: root.product.name
            font: Theme.textFont(18, 800)
            maximumLineCount: 4
        }
    }

    AppText {
        Layout.topMargin: 16
        Layout.fillWidth: true
        Layout.fillHeight: true
        text: root.product.words
        color: Theme.onSurfaceVariant
        lineHeight: Theme.lineHeight
        maximumLineCount: 6
    }

    Divider { Layout.fillWidth: true }

    WrapRow {
        Layout.topMargin: 14
        Layout.fillWidth: true
        spacing: 6

        Fact {
            text: root.product.stock
            icon: "inventory_2"
            ink: root.product.isSoldOut ? Theme.error : Theme.onSurface
            weight: 600
        }

        Fact {
            text: root.product.delivery
            icon: root.product.isSlow ? "schedule" : "bolt"
        }
    }

    AppText {
        Layout.topMargin: 8
        Layout.fillWidth: true
        text: root.product.price
        font: Theme.textFont(30, 900)
        color: root.product.isSoldOut ? Theme.onSurfaceVariant : Theme.primary
    }

    FilledButton {
        objectName: "solva-buy-" + root.product.id
        Layout.topMargin: 12
        Layout.fillWidth: true
        large: true
        implicitHeight: 46
        enabled: root.home.free
        // Else the Tab key would pass it, and a list that begins with such cards would end there.
        locked: root.product.isSoldOut
        text: root.product.isSoldOut ? qsTrId("solvaSoldOut") : qsTrId("solvaBuyNow")
        Accessible.name: `${text} ${root.product.name}`
        Accessible.description: root.product.price
        icon.name: "shopping_bag"
        // It can't be pressed, but it is read.
        opacity: 1
        fill: root.product.isSoldOut ? Theme.tile : deep ? Theme.primaryContainer : Theme.primary
        ink: root.product.isSoldOut ? Theme.onSurfaceVariant : deep ? Theme.onPrimaryContainer : Theme.onPrimary
        onClicked: root.home.buy(root.product.id)
    }

    component Fact: Row {
        id: fact

        required property string text
        required property string icon
        property color ink: Theme.onSurfaceVariant
        property int weight: 400

        spacing: 6
        rightPadding: 12

        AppIcon {
            anchors.verticalCenter: parent.verticalCenter
            name: fact.icon
            size: 16
            color: fact.ink
        }

        AppText {
            text: fact.text
            font: Theme.textFont(13, fact.weight)
            color: fact.ink
            maximumLineCount: 1
        }
    }
}
