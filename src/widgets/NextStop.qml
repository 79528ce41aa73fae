import QtQuick
import Tarsil.Widgets

// Where the keyboard goes on in the part that this stands in, once a press there has hidden its own button. Without it
// only the next Tab leads on, and a screen reader is silent until then.
Item {
    id: root

    // A control, or what holds it. Null leaves the keyboard where it is.
    required property Item next
    readonly property Item used: Window.activeFocusItem
    readonly property bool isLost: KeyboardUse.current && used !== null && !used.visible
        && next !== null && next.visible && next.enabled

    function goOn() {
        if (!isLost || !KeyboardUse.isIn(parent, used)) return
        const stop = next.activeFocusOnTab ? next : next.nextItemInFocusChain()
        stop.forceActiveFocus()
    }

    visible: false  // a layout would leave room for it
    onIsLostChanged: if (isLost) Qt.callLater(goOn) // qmllint disable
}
