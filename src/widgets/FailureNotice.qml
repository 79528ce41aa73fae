import QtQuick

// Tells what went wrong where it did, and aloud.
Notice {
    visible: text !== ""
    icon: "error"
    accent: Theme.error
    Accessible.role: Accessible.AlertMessage
    Accessible.name: text
}
