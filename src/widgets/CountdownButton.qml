import QtQuick

// An action that can be repeated only after a while, such as sending a code. The seconds that are left stand in place
// of its text.
TonalButton {
    property int secondsLeft: 0
    readonly property bool counting: secondsLeft > 0

    label: counting ? secondsLeft + "s" : text
    locked: busy || counting
    focusPolicy: counting ? Qt.NoFocus : Qt.TabFocus  // who fills in the code goes on in the next field
    ink: counting ? Theme.onSurfaceVariant : Theme.primary
    fill: counting ? Theme.tile : Theme.secondaryContainer
}
