import QtQuick
import QtQuick.Templates as T

// What HoverHint shows.
T.ToolTip {
    id: hint

    property bool above: false

    x: parent ? (parent.width - width) / 2 : 0
    y: above ? -height - 6 : parent ? parent.height + 6 : 0
    margins: 8
    padding: 8
    leftPadding: 12
    rightPadding: 12
    implicitWidth: Math.min(320, implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    delay: 600
    closePolicy: T.Popup.NoAutoClose

    contentItem: AppText {
        text: hint.text
        font: Theme.bodySmall
        color: Theme.surface
        Accessible.ignored: true
    }

    background: Rectangle {
        radius: 8
        color: Qt.tint(Theme.onSurface, Qt.alpha(Theme.surface, 0.12))
    }

    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: 120 }
    }

    // It would stay at the window's edge when its parent is scrolled away.
    Connections {
        target: hint.contentItem.parent
        function onYChanged() { if (hint.opened) hint.close() }
    }
}
