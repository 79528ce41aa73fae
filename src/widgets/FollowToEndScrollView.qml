import QtQuick
import QtQuick.Templates as T

// A list that stays at its end while it grows, as long as `follow` is on. Once the user scrolls it himself, it says so.
ListView {
    id: root

    property bool follow: true

    signal userScrolled

    function toEnd() {
        const end = Math.max(0, contentHeight - height) + originY
        if (contentY >= end) return
        scrolling.to = end
        scrolling.restart()
    }

    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: ThinScrollbar {}
    onMovementStarted: {
        scrolling.stop()
        userScrolled()
    }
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
