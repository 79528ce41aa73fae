import QtQuick
import QtQuick.Templates as T
import Tarsil.Widgets

// What everything that is pressed has in common. Enter and Space press it too, and once only, however long they are
// held.
T.AbstractButton {
    id: control

    // Still works on the last press.
    property bool busy: false
    // Takes no press, but isn't drawn as disabled: what it says just then is meant to be read.
    property bool locked: busy

    // A double click counts for one, and so do two quick presses of a key: the second would take back the first, or meet
    // what came of it. But whoever goes on step by step clicks fast, and a switch follows each press, as everywhere.
    property bool steps: false

    // For what is on or off, chosen or not: assistive tools read it. A press changes nothing by itself.
    property var isOn
    // What it is for them.
    property int role: isOn === undefined ? Accessible.Button : Accessible.CheckBox

    property list<int> pressKeys: [Qt.Key_Return, Qt.Key_Enter, Qt.Key_Space]

    function isPressedBy(event: KeyEvent): bool {
        return activeFocus && pressKeys.includes(event.key)
    }

    function press() {
        if (enabled && visible && !locked) clicked()
    }

    // The keys of a screen reader never come here, and its cursor may stand elsewhere than the keyboard. Its press counts
    // for that of a key, or the keyboard and with it the reader would go on somewhere else.
    function pressByTool() {
        KeyboardUse.current = true
        forceActiveFocus()
        press()
    }

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    checkable: isOn !== undefined
    checked: isOn === true
    onCheckedChanged: if (checked !== (isOn === true)) checked = Qt.binding(() => isOn === true)
    onDoubleClicked: if (steps) press()
    opacity: locked ? 1 : Theme.presenceOf(control)
    Accessible.role: role
    Accessible.onPressAction: pressByTool()
    Accessible.onToggleAction: pressByTool()

    Keys.onPressed: event => {
        event.accepted = isPressedBy(event)
        if (event.accepted && !event.isAutoRepeat) press()
    }
    // Else Space would press whatever has got the focus since.
    Keys.onReleased: event => event.accepted = isPressedBy(event)

    MouseArea {
        anchors.fill: parent
        z: 1
        visible: control.locked
    }
}
