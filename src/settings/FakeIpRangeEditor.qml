import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// Asks for the network that made-up addresses are taken from.
AppDialogFrame {
    id: root

    required property string value
    required property string defaultValue
    required property TextCheck check
    readonly property Form form: Form { eager: true; fields: [field] }

    function save() {
        field.error = check.errorOf(field.text)
        if (form.check()) answer(field.text)
    }

    title: qsTrId("fakeipRange")
    maximumWidth: 528
    onAboutToShow: field.focus = true
    onAccepted: save()

    AppTextField {
        id: field

        objectName: "dns-fake-ip-range-input"
        Layout.fillWidth: true
        label: qsTrId("fakeipRange")
        placeholderText: root.defaultValue
        inputMethodHints: Qt.ImhUrlCharactersOnly
        text: root.value
        onTextEdited: error = root.check.errorOf(text)
    }

    otherActions: TextButton {
        objectName: "dns-fake-ip-range-reset"
        text: qsTrId("reset")
        onClicked: {
            field.text = root.defaultValue
            field.error = ""
        }
    }
    actions: [
        TextButton {
            objectName: "dns-fake-ip-range-cancel"
            text: qsTrId("cancel")
            onClicked: root.close()
        },
        FilledButton {
            objectName: "dns-fake-ip-range-save"
            text: qsTrId("save")
            onClicked: root.save()
        }
    ]
}
