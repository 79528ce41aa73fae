import QtQuick
import QtQuick.Layouts
import Tarsil.Store
import Tarsil.Widgets

// All that was chosen, once more. Nothing has been ordered yet.
ColumnLayout {
    id: root

    required property SolvaCheckoutController checkout
    readonly property var order: checkout.order

    spacing: 16

    Notice {
        text: qsTrId("solvaPreviewHint")
        news: [text, ...Array.from(root.order.rows, row => `${row.label} ${row.value}`)].join("\n")
    }

    SolvaTile {
        Layout.fillWidth: true

        SolvaOrderFacts {
            order: root.order
            leading: true
        }
    }
}
