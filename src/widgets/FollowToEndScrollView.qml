import QtQuick
import Tarsil.Widgets

// A list that stays at its end while it grows, as long as `follow` is on. Once the user scrolls it himself, it says so.
ScrollList {
    id: root

    property bool follow: true

    function toEnd() {
        forceLayout()
        const end = Math.max(0, contentHeight - height) + originY
        if (contentY >= end) return
        // Rows that nobody could read while they fly past aren't made.
        if (end - contentY > 3 * height) return positionViewAtEnd()
        scrolling.to = end
        scrolling.restart()
    }

    onUserScrolled: scrolling.stop()
    onFollowChanged: follow ? toEnd() : scrolling.stop()
    onContentHeightChanged: if (follow) toEnd()
    onHeightChanged: if (follow) toEnd()

    // A list that loses its first rows for new ones stays as high as it is.
    Connections {
        target: root.model
        ignoreUnknownSignals: true

        function onRowsInserted() {
            if (root.follow) root.toEnd()
        }
    }

    NumberAnimation {
        id: scrolling

        target: root
        property: "contentY"
        duration: Theme.changeTime
        easing.type: Easing.BezierSpline
        easing.bezierCurve: Theme.scrollCurve
    }
}
