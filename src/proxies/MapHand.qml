import QtQuick
import Tarsil.Proxies

// Drags and zooms a map by mouse, wheel and two fingers, and finds the node under the pointer.
MouseArea {
    id: root

    required property MapCamera camera
    required property MapMarkers markers
    required property bool takesWheel
    // On which the pointer rests; else empty.
    property string node
    property bool dragging: false
    property point last

    signal grabbed
    // Empty for a place without a node.
    signal chosen(node: string)

    hoverEnabled: true
    cursorShape: dragging ? Qt.ClosedHandCursor : node ? Qt.PointingHandCursor : Qt.ArrowCursor
    onPressed: mouse => {
        grabbed()
        dragging = false
        last = Qt.point(mouse.x, mouse.y)
    }
    onPositionChanged: mouse => {
        const way = Qt.vector2d(mouse.x - last.x, mouse.y - last.y)
        if (pressed && way.length() > 4) dragging = true
        node = pressed ? "" : markers.nodeAt(Qt.point(mouse.x, mouse.y))
        if (!pressed || !dragging) return
        camera.drag(way.x, way.y)
        last = Qt.point(mouse.x, mouse.y)
    }
    onExited: node = ""
    onClicked: mouse => {
        if (!dragging) chosen(markers.nodeAt(Qt.point(mouse.x, mouse.y)))
        dragging = false
    }
    onDoubleClicked: {}  // Counts for one click, as everywhere: the second would close what the first opened.
    onCanceled: dragging = false
    onWheel: wheel => {
        wheel.accepted = takesWheel
        if (!takesWheel) return
        grabbed()
        camera.zoomAt(Qt.point(wheel.x, wheel.y), camera.zoom + wheel.angleDelta.y / 480)
    }

    PinchHandler {
        property real zoom

        target: null
        onActiveChanged: {
            root.grabbed()
            zoom = root.camera.zoom
        }
        onUpdated: root.camera.zoomAt(centroid.position, zoom + Math.log2(activeScale))
    }
}
