import QtQuick
import Tarsil.Widgets

// A button in the row of a node. The Tab key comes to that of the row which the arrow keys have reached.
Pressable {
    property Pressable row: null

    focusPolicy: row?.ListView.isCurrentItem || activeFocus ? Qt.StrongFocus : Qt.ClickFocus
    // Else the way back would pass the row by.
    Keys.onBacktabPressed: row.forceActiveFocus(Qt.BacktabFocusReason)
}
