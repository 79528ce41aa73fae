import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// Asks for another local port.
AppDialogFrame {
    id: root

    required property int port
    required property TextCheck check
    readonly property Form form: Form { eager: true; fields: [field] }

    function save() {
        field.error = check.errorOf(field.text)
        if (form.check()) answer(field.text)
    }

    objectName: "desktop-proxy-port-dialog"
    title: qsTrId("desktopProxyChangePort")
    spoken: qsTrId("desktopProxyPortHint")
    maximumWidth: 448
    onAccepted: save()
    onAboutToShow: {
        field.focus = true
        field.selectAll()
    }

    AppText {
        Layout.fillWidth: true
        text: qsTrId("desktopProxyCurrentPort").arg(root.port)
    }

    AppText {
        Layout.fillWidth: true
        text: root.spoken
        color: Theme.onSurfaceVariant
    }

    AppTextField {
        id: field

        Layout.fillWidth: true
        objectName: "desktop-proxy-port-input"
        label: qsTrId("port")
        text: root.port
        radius: Theme.fieldRadius
        inputMethodHints: Qt.ImhDigitsOnly
        onTextEdited: error = root.check.errorOf(text)
    }

    actions: [
        TextButton {
            objectName: "desktop-proxy-port-cancel"
            text: qsTrId("cancel")
            onClicked: root.close()
        },
        FilledButton {
            objectName: "desktop-proxy-port-save"
            text: qsTrId("desktopProxyPortSaveRetry")
            onClicked: root.save()
        }
    ]
}
