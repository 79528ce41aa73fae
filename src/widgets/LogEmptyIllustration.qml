import Tarsil.Widgets

// A sheet of paper, for lists of lines.
ThemedSvgIllustration {
    source: "images/empty/log.svg"

    StarShape {
        anchors.fill: parent
        z: -1
        points: 5
        innerRadius: 0.8
        pointRounding: 0.7
        valleyRounding: 0.1
        squash: 0.5
        color: Theme.primaryContainer
    }
}
