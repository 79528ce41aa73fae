import QtQuick.Layouts

// A question, answered with yes or no, or a message that is only confirmed.
AppDialogFrame {
    id: root

    required property string message
    property string confirmLabel
    property bool cancellable: true

    title: qsTrId("tip")
    bodyHeight: 200
    onAccepted: answer(true)

    SelectableText {
        Layout.fillWidth: true
        text: root.message
        color: Theme.onSurfaceVariant
    }

    actions: [
        TextButton {
            objectName: "dialog-cancel"
            visible: root.cancellable
            text: qsTrId("cancel")
            onClicked: root.answer(false)
        },
        TextButton {
            objectName: "dialog-confirm"
            text: root.confirmLabel || qsTrId("confirm")
            onClicked: root.answer(true)
        }
    ]
}
