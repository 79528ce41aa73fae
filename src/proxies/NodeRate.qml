import QtQuick
import Tarsil.Widgets

// How a node's traffic is counted, between two lines that part it from what stands beside it.
Row {
    id: root

    required property string rate
    property bool alone: false

    component Line: Rectangle {
        width: 1
        height: 24
        color: Theme.line
    }

    Line { visible: !root.alone }

    AppText {
        width: root.alone ? implicitWidth : 52 * Theme.scale
        height: 24
        text: root.rate
        font: Theme.textFont(13, 600)
        color: Theme.onSurfaceVariant
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
    }

    Line { visible: !root.alone }

    HoverHandler { id: pointer }

    HoverHint {
        text: qsTrId("nodeRateHint").arg(root.rate)
        wanted: pointer.hovered && root.rate !== "--"
    }
}
