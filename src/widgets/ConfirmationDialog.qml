import QtQuick.Layouts

// A question, answered with yes or no, or a message that is only read.
AppDialogFrame {
    id: root

    required property string message
    property string accentRole
    property string confirmLabel
    property string confirmName: "dialog-confirm"
    property string cancelLabel
    property string cancelName: "dialog-cancel"
    property bool cancellable: true

    title: qsTrId("tip")
    spoken: message
    accent: accentRole ? Theme[accentRole] : Theme.primary
    closeButton: false
    maximumWidth: shows ? 400 : 348
    bodyHeight: 200
    onAccepted: answer(true)

    SelectableText {
        objectName: "dialog-message"
        Layout.fillWidth: true
        text: root.message
        color: Theme.onSurfaceVariant
    }

    actions: [
        TextButton {
            objectName: root.cancelName
            visible: root.cancellable
            text: root.cancelLabel || qsTrId("cancel")
            onClicked: root.answer(false)
        },
        TextButton {
            objectName: root.confirmName
            text: root.confirmLabel || (root.cancellable ? qsTrId("confirm") : qsTrId("closeAction"))
            ink: root.shows ? Theme.onPrimary : Theme.primary
            fill: root.shows ? Theme.primary : "transparent"
            onClicked: root.answer(true)
        }
    ]
}
