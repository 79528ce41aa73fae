import QtQml
import Tarsil.Widgets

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
    // Whether faults show already while somebody types.
    property bool eager: false
    // A field makes room for what is wrong below it, and so does its dialog.
    readonly property RevealTimer revealing: RevealTimer {
        item: null
        interval: Theme.moveTime + 50
    }

    // Leads to the first fault, if there is one.
    function check(): bool {
        for (const field of fields) field.judged = true
        const wrong = fields.find(field => field.error)
        // A screen reader reads the field that the keyboard comes to, with its fault, but not one where it stays.
        if (wrong?.activeFocus) Speech.say(wrong.error)
        wrong?.forceActiveFocus()
        if (wrong) {
            revealing.item = wrong
            revealing.restart()
        }
        return valid
    }

    // As if nobody had checked yet.
    function forgive() {
        for (const field of fields) field.judged = false
    }

    Component.onCompleted: if (!eager) forgive()
}
