import QtQuick
import Tarsil.Widgets

// Where the way from the user to his node begins or ends.
Rectangle {
    id: root

    property string label
    // Else it stands at the right. Where the parent ends, it stands above.
    property bool labelledLeft: false
    readonly property bool crowded: labelledLeft && x < words.width + 9
    required property color ground
    // With its label, in the parent.
    readonly property rect box: Qt.rect(x + Math.min(0, words.x), y - (crowded ? 18 : 4),
                                       label ? words.width + 5 + width : width, crowded ? 34 : 20)

    width: 12
    height: 12
    radius: 6
    color: "#39ff14"
    border.width: 1.6
    border.color: "white"
    Accessible.role: Accessible.StaticText
    Accessible.name: label
    Accessible.ignored: label === ""

    SoftShadow {
        anchors.fill: parent
        z: -1
        radius: parent.radius
        elevation: 2
        color: parent.color
        opacity: 0.58
    }

    AppText {
        id: words

        x: root.crowded ? 4 - root.x : root.labelledLeft ? -width - 5 : root.width + 5
        y: root.crowded ? -height - 2 : (root.height - height) / 2
        text: root.label
        font: Theme.steadyFont(12, 700)
        wrapMode: Text.NoWrap
        style: Text.Outline
        styleColor: Qt.alpha(root.ground, 0.8)
        Accessible.ignored: true
    }
}
