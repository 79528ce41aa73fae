import QtQuick
import QtQuick.Layouts
import Tarsil.Settings
import Tarsil.Widgets

// Adds a rule or changes one. The answer is the rule.
AppDialogFrame {
    id: root

    required property RuleEditor editor
    readonly property Form form: Form { fields: [content, target] }

    function submit() {
        if (form.check()) answer(editor.rule())
    }

    objectName: "rule-editor"
    title: editor.isNew ? qsTrId("addRule") : qsTrId("editRule")
    onAboutToShow: content.focus = true
    onAccepted: submit()

    DropDown {
        objectName: "rule-type"
        Layout.fillWidth: true
        radius: Theme.fieldRadius
        label: qsTrId("ruleType")
        options: root.editor.types
        value: root.editor.type
        onChosen: value => root.editor.type = value
    }

    AppTextField {
        id: content

        objectName: "rule-content"
        Layout.fillWidth: true
        radius: Theme.fieldRadius
        label: qsTrId("content")
        maximumLength: 1024
        inputMethodHints: root.editor.type.startsWith("PROCESS") ? Qt.ImhNone : Qt.ImhUrlCharactersOnly
        text: root.editor.content
        error: root.editor.contentError
        onTextEdited: root.editor.content = text
    }

    AppTextField {
        id: target

        objectName: "rule-target"
        Layout.fillWidth: true
        radius: Theme.fieldRadius
        label: qsTrId("ruleTarget")
        suggestions: ["DIRECT", "REJECT", "MATCH"]
        text: root.editor.target
        error: root.editor.targetError
        onTextEdited: root.editor.target = text
    }

    ChoiceChips {
        Layout.fillWidth: true
        visible: root.editor.takesFlags
        options: [
            { value: "src", name: "rule-source-ip", text: qsTrId("sourceIp") },
            { value: "no-resolve", name: "rule-no-resolve", text: qsTrId("noResolve") }
        ]
        value: root.editor.flags
        onChosen: value => root.editor.toggleFlag(value)
    }

    actions: [
        TextButton {
            objectName: "rule-cancel"
            text: qsTrId("cancel")
            onClicked: root.close()
        },
        FilledButton {
            objectName: "rule-confirm"
            text: qsTrId("confirm")
            onClicked: root.submit()
        }
    ]
}
