import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// What the account holds. It can only be spent here.
Panel {
    id: root

    required property string balance
    readonly property bool compact: width < 440

    objectName: "account-wallet-card"
    implicitHeight: Math.max(300, implicitContentHeight + 2 * padding)
    spacing: 0

    AppIcon {
        parent: root.background
        x: parent.width - width - 16
        y: root.compact ? 82 : 52
        name: "account_balance_wallet"
        size: root.compact ? 112 : 150
        color: Theme.primary
        opacity: 0.09
    }

    AdvancedSettingsCardHeader {
        text: qsTrId("myWallet")
        icon.name: "account_balance_wallet"
        description: root.compact ? remark.text : ""

        AppText {
            id: remark

            visible: !root.compact
            text: qsTrId("consumptionOnly")
            font: Theme.description
            color: Theme.onSurfaceVariant
        }
    }

    AppText {
        Layout.topMargin: 24
        text: qsTrId("accountBalance")
        color: Theme.onSurfaceVariant
    }

    Item {
        Layout.topMargin: 7
        Layout.fillWidth: true
        implicitHeight: figure.implicitHeight

        UnbrokenText {
            id: figure

            objectName: "account-balance"
            room: parent.width - currency.implicitWidth - 10
            text: root.balance
            full: Theme.textFont(46, 800)
            wrapMode: Text.NoWrap
        }

        AppText {
            id: currency

            anchors.left: figure.right
            anchors.leftMargin: 10
            anchors.baseline: figure.baseline
            text: "CNY"
            font: Theme.textFont(15, 600)
            color: Theme.onSurfaceVariant
        }
    }

    Rectangle {
        objectName: "account-auto-renew-row"
        Layout.topMargin: 32
        Layout.fillWidth: true
        implicitHeight: renewal.implicitHeight
        radius: Theme.radius
        color: Theme.panel
        border.width: 1
        border.color: Theme.line

        ListRow {
            id: renewal

            width: parent.width
            horizontalPadding: 16
            pressable: false
            text: qsTrId("autoRenew")
            description: qsTrId("notAvailableYet")
            titleFont: Theme.textFont(15, 600)
            icon.name: "autorenew"

            AppText {
                text: qsTrId("notEnabled")
                font: Theme.description
                color: Theme.onSurfaceVariant
            }

            AppSwitch {
                enabled: false
                text: qsTrId("autoRenew")
            }
        }
    }
}
