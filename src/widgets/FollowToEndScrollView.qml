import QtQuick
import Tarsil.Widgets

// A list that stays at its end while it grows, as long as `follow` is on. Once the user scrolls it himself, it says so.
ScrollList {
    id: root

    property bool follow: true

    function toEnd() {
        const end = Math.max(0, contentHeight - height) + originY
        if (contentY >= end) return
        scrolling.to = end
        scrolling.restart()
    }

    onUserScrolled: scrolling.stop()
    onFollowChanged: if (follow) toEnd()
    onContentHeightChanged: if (follow) toEnd()

    NumberAnimation {
        id: scrolling

        target: root
        property: "contentY"
        duration: Theme.changeTime
        easing.type: Easing.BezierSpline
        easing.bezierCurve: Theme.scrollCurve
    }
}
