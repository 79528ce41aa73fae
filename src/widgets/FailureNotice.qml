import QtQuick
import Tarsil.Widgets

// Tells what went wrong where it did, and aloud wherever the keyboard is. What scrolls around it brings it into view,
// or a press on a button that stands elsewhere would seem to do nothing.
Notice {
    id: root

    visible: text !== ""
    icon: "error"
    accent: Theme.error
    news: ""
    Accessible.role: Accessible.AlertMessage
    Accessible.name: words
    onTextChanged: text ? growth.restart() : growth.stop()

    // The dialog makes room for it first.
    RevealTimer {
        id: growth

        item: root
        interval: Theme.moveTime + 50
        onTriggered: if (root.visible) Speech.say(root.words)
    }
}
