import QtQuick
import Tarsil.Widgets

// How much flows in one direction now, and how it went in the last half minute.
MetricTile {
    id: root

    // { value, unit, history }
    required property var rate

    value: rate.value
    valueUnit: rate.unit
    unit: "/s"

    MetricGraph {
        anchors.fill: parent
        values: root.rate.history
        color: root.accent
        baseColor: Theme.line
    }
}
