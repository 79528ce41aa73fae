import QtQuick
import Tarsil.Widgets

// All that is known of one order.
AppDialogFrame {
    id: root

    // { label, value } of each.
    required property var facts

    objectName: "order-detail-dialog"
    title: qsTrId("orderDetailsTitle")
    spoken: Array.from(facts, fact => `${fact.label} ${fact.value}`).join("\n")
    icon: "receipt_long"
    closeButton: false
    maximumWidth: 520
    spacing: 10
    onAccepted: close()

    Repeater {
        model: root.facts

        FactRow {
            required property var modelData
            required property int index

            label: modelData.label
            value: modelData.value
            ruled: index > 0
        }
    }

    actions: FilledButton {
        objectName: "order-detail-done"
        text: qsTrId("done")
        onClicked: root.close()
    }
}
