pragma ComponentBehavior: Bound

import QtQuick
import Tarsil.Proxies
import Tarsil.Widgets

// The nodes on a map of the world, which is dragged and zoomed.
Item {
    id: root

    required property NodeMapController map
    // The way from the user to the current node.
    property bool showRoute: true
    property bool showAttribution: true
    readonly property string attribution: "Natural Earth (offline map)"
    property real landOpacity: 0.54
    // Else the wheel is left to the page.
    property bool takesWheel: true
    // Rectangles in which no places are shown, since something else is read there.
    property var closed: []
    // What lies behind the map: its sea.
    property color ground: Theme.panel
    // Height of the edges over which the map fades into its ground.
    property int fade: 0
    property alias toolbar: bar

    readonly property bool hasRoute: showRoute && map.currentPlace !== undefined
    readonly property point nodePlace: map.currentPlace ?? map.user
    // The whole world doesn't fit into a high view, nor does a long way.
    readonly property bool isWayTooLong:
        Math.abs(map.user.x - nodePlace.x) * Math.max(width, height) > width - 40
    // Half way to the node, or the node. Without the user, a little north of the equator.
    readonly property point home: !showRoute ? Qt.point(0.5, 0.443) : isWayTooLong ? nodePlace
        : Qt.point((map.user.x + nodePlace.x) / 2, (map.user.y + nodePlace.y) / 2)
    // Until somebody moves the map, both ends of the way are in sight, or at least the node.
    property bool isHome: true

    function onView(place: point): point {
        return Qt.point(camera.world.x + place.x * camera.world.width, camera.world.y + place.y * camera.world.width)
    }

    function takenBy(item: Item): rect {
        return item.visible ? Qt.rect(item.x, item.y, item.width, item.height) : Qt.rect(0, 0, 0, 0)
    }

    function homeZoom(): real {
        if (!showRoute) return 1.35
        const wide = (width - 120) / Math.abs(map.user.x - nodePlace.x)
        const high = (height - 96) / Math.abs(map.user.y - nodePlace.y)
        return Math.max(1, Math.min(1.75, 1 + Math.log2(Math.max(1, Math.min(wide, high)) / Math.max(width, height))))
    }

    function goHome() {
        isHome = true
        travel(home, homeZoom())
    }

    function stayHome() {
        if (!isHome || !map) return
        journey.stop()
        camera.centre = home
        camera.zoom = homeZoom()
    }

    function travel(centre: point, zoom: real) {
        journey.stop()
        moving.to = centre
        zooming.to = Math.max(1, Math.min(5, zoom))
        journey.start()
    }

    clip: true
    Component.onCompleted: stayHome()
    onWidthChanged: stayHome()
    onHeightChanged: stayHome()
    onHomeChanged: if (isHome) goHome()

    MapCamera {
        id: camera

        view: Qt.size(root.width, root.height)
    }

    ParallelAnimation {
        id: journey

        PropertyAnimation {
            id: moving

            target: camera
            property: "centre"
            duration: Theme.moveTime
            easing.type: Easing.OutCubic
        }

        NumberAnimation {
            id: zooming

            target: camera
            property: "zoom"
            duration: Theme.moveTime
            easing.type: Easing.OutCubic
        }
    }

    WorldLand {
        anchors.fill: parent
        camera: camera
        dark: Theme.dark
        opacity: root.landOpacity
    }

    MapHand {
        id: hand

        anchors.fill: parent
        camera: camera
        markers: markers
        takesWheel: root.takesWheel
        onGrabbed: {
            journey.stop()
            root.isHome = false
        }
        onChosen: node => root.map.open(node)
    }

    RouteLine {
        visible: root.hasRoute
        from: root.onView(root.map.user)
        to: root.onView(root.nodePlace)
    }

    MapMarkers {
        id: markers

        anchors.fill: parent
        map: root.map
        camera: camera
        offColor: Theme.dark ? Theme.onSurfaceVariant : "black"
        nameFont: Theme.steadyFont(11, 700)
        closed: root.closed
        taken: [root.takenBy(bar), root.takenBy(label), root.takenBy(source),
            user.visible ? user.box : Qt.rect(0, 0, 0, 0)]
    }

    Repeater {
        model: root.map.countries

        CountryLabel {
            required property var modelData
            readonly property point at: root.onView(modelData.place)

            objectName: "tarsil-map-country-" + modelData.code
            x: Math.max(0, Math.min(root.width - width, at.x - width / 2))
            y: Math.min(root.height - height, at.y + 8)
            visible: markers.namedCountries.includes(modelData.code)
            text: modelData.name
            ground: root.ground
        }
    }

    // What the pointer rests on.
    Repeater {
        model: hand.node ? [hand.node] : []

        Item {
            required property string modelData
            readonly property var node: root.map.describe(modelData)
            readonly property point at: root.onView(node.place)

            objectName: "tarsil-map-node-dot-" + modelData
            x: at.x - 16
            y: at.y - 16
            width: 32
            height: 32

            HoverHint {
                text: `${parent.modelData}, ${dot.meaning}`
                wanted: true
            }

            OnlineStatusDot {
                id: dot

                visible: false
                online: parent.node.online
            }
        }
    }

    RouteEndMarker {
        readonly property point at: root.onView(root.nodePlace)

        objectName: "tarsil-route-node"
        x: at.x - width / 2
        y: at.y - height / 2
        visible: root.hasRoute
        ground: root.ground
    }

    RouteEndMarker {
        id: user

        readonly property point at: root.onView(root.map.user)

        objectName: "tarsil-route-user"
        x: at.x - width / 2
        y: at.y - height / 2
        // Its label would stay at the edge, on whatever is there.
        visible: root.showRoute && at.x > 0 && at.x < root.width
        label: qsTrId("userMapLabel")
        labelledLeft: root.hasRoute && root.nodePlace.x > root.map.user.x  // not on the line
        ground: root.ground
    }

    Repeater {
        model: ["top", "bottom"]

        Rectangle {
            required property int index

            y: index ? root.height - height : 0
            width: root.width
            height: root.fade
            rotation: index * 180
            gradient: Gradient {
                GradientStop { position: 0; color: root.ground }
                GradientStop { position: 1; color: Qt.alpha(root.ground, 0) }
            }
        }
    }

    AppText {
        id: source

        readonly property real lowest: root.height - height - 4
        readonly property bool crowded: bar.x + bar.width + 8 > x && bar.y + bar.height > lowest

        // Above, where the toolbar leaves no room beside it.
        x: root.width - width - 14
        y: crowded ? 2 : lowest
        visible: root.showAttribution
        text: root.attribution
        font.pixelSize: 10
        color: Theme.onSurfaceVariant
        opacity: 0.7
    }

    MapNodeLabel {
        id: label

        readonly property point at: node.place ? root.onView(node.place) : Qt.point(0, 0)

        // It goes from the map with its node.
        x: Math.max(8, Math.min(root.width - width - 8, at.x - width / 2))
        y: at.y - height - 22 < 6 ? at.y + 22 : at.y - height - 22
        width: Math.min(implicitWidth, root.width - 16)
        visible: node.name !== undefined && root.contains(at)
        node: root.map.opened
    }

    MapToolbar {
        id: bar

        x: 24
        y: 6
        count: root.map.nodeCount
        zoom: camera.zoom
        onZoomed: step => {
            root.isHome = false
            root.travel(camera.centre, (journey.running ? zooming.to : camera.zoom) + step)
        }
        onReset: root.goHome()
    }
}
