import Tarsil.Widgets

// A stack of boxes, for lists of things.
ThemedSvgIllustration {
    source: "images/empty/data.svg"

    StarShape {
        anchors.fill: parent
        z: -1
        points: 3
        innerRadius: 1
        pointRounding: 0.3
        valleyRounding: 0.5
        squash: 0.2
        color: Theme.secondaryContainer
    }
}
