import QtQuick
import Tarsil.Widgets

// A country's name below its nodes, readable on land, sea and lines.
AppText {
    required property color ground

    font: Theme.steadyFont(11, 700)
    wrapMode: Text.NoWrap
    style: Text.Outline
    styleColor: Qt.alpha(ground, 0.8)
    opacity: visible ? 0.86 : 0

    Behavior on opacity { NumberAnimation { duration: Theme.changeTime } }
}
