import QtQuick
import QtQuick.Layouts
import Tarsil.Store
import Tarsil.Widgets

// All that was chosen, once more. Nothing has been ordered yet.
ColumnLayout {
    id: root

    required property SolvaCheckoutController checkout

    spacing: 16

    Notice { text: qsTrId("solvaPreviewHint") }

    SolvaTile {
        Layout.fillWidth: true

        SolvaOrderFacts {
            order: root.checkout.order
            leading: true
        }
    }
}
