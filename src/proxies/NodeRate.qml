import QtQuick
import Tarsil.Widgets

// How a node's traffic is counted, between two lines.
Row {
    id: root

    required property string rate

    component Line: Rectangle {
        width: 1
        height: 24
        color: Theme.line
    }

    Line {}

    AppText {
        width: 52 * Theme.scale
        height: 24
        text: root.rate
        font: Theme.textFont(13, 600)
        color: Theme.onSurfaceVariant
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
    }

    Line {}
}
