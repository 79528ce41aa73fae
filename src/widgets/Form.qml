import QtQml

// Knows whether all fields of a form are right. What is wrong shows once somebody checks them, and from then on as it
// changes:
//
//   Form { id: form; fields: [email, password] }
//   FilledButton { onClicked: if (form.check()) page.submit() }
QtObject {
    id: root

    // Fields with an `error`.
    property var fields: []
    readonly property bool valid: fields.every(field => !field.error)

    // Leads to the first fault, if there is one.
    function check(): bool {
        for (const field of fields) field.judged = true
        fields.find(field => field.error)?.forceActiveFocus()
        return valid
    }

    // As if nobody had checked yet.
    function forgive() {
        for (const field of fields) field.judged = false
    }

    Component.onCompleted: forgive()
}
