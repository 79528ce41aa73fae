import QtQuick
import Tarsil.Widgets

// Where the way from the user to his node begins or ends.
Rectangle {
    id: root

    property string label
    // Else it stands at the right.
    property bool labelledLeft: false
    required property color ground
    // With its label, in the parent.
    readonly property rect box: Qt.rect(x + Math.min(0, words.x), y - 4, label ? words.width + 5 + width : width, 20)

    width: 12
    height: 12
    radius: 6
    color: "#39ff14"
    border.width: 1.6
    border.color: "white"
    Accessible.role: Accessible.StaticText
    Accessible.name: label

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

        x: root.labelledLeft ? -width - 5 : root.width + 5
        anchors.verticalCenter: parent.verticalCenter
        text: root.label
        font: Theme.steadyFont(12, 700)
        wrapMode: Text.NoWrap
        style: Text.Outline
        styleColor: Qt.alpha(root.ground, 0.8)
        Accessible.ignored: true
    }
}
