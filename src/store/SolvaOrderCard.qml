import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// An order that is kept on this computer: what it was, where it stands, and the way back to it.
Panel {
    id: root

    required property string name  // its id
    required property var order
    required property bool free  // to be opened
    readonly property color accent: Theme[order.state.tone]
    readonly property bool wide: width >= 620 * Theme.scale

    signal resumed

    objectName: "solva-order-" + name
    padding: 18

    GridLayout {
        columns: root.wide ? 2 : 1
        columnSpacing: 20
        rowSpacing: 14

        Column {
            Layout.fillWidth: true
            spacing: 6

            AppText {
                width: parent.width
                text: root.order.name
                font: Theme.textFont(16, 800)
            }

            Item {
                width: parent.width
                height: state.height

                Rectangle {
                    y: 6 * Theme.scale
                    width: 8
                    height: 8
                    radius: 4
                    color: root.accent
                }

                AppText {
                    id: state

                    x: 15
                    width: parent.width - x
                    text: root.order.state.text
                    font: Theme.textFont(14, 700)
                    color: Theme.legible(root.accent)
                }
            }

            WrapRow {
                width: parent.width
                spacing: 4

                Fact { text: root.order.email }
                Fact { text: root.order.time }
                Fact { text: root.order.number }
            }
        }

        TextButton {
            objectName: "solva-open-order-" + root.name
            Layout.alignment: root.wide ? Qt.AlignVCenter | Qt.AlignRight : Qt.AlignLeft
            horizontalPadding: 16
            enabled: root.free
            text: qsTrId("solvaRestoreOrder")
            Accessible.name: `${text} ${root.order.name}`
            icon.name: "receipt_long"
            // The one that still waits for the user is seen first.
            fill: root.order.isUnfinished ? Theme.secondaryContainer : "transparent"
            outline: root.order.isUnfinished ? "transparent" : Theme.line
            onClicked: root.resumed()
        }
    }

    component Fact: SelectableText {
        rightPadding: 14
        font: Theme.description
        color: Theme.onSurfaceVariant
        wrapMode: TextEdit.WrapAnywhere
    }
}
