pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// What is ordered, for whom, how it is paid.
ColumnLayout {
    id: root

    required property var order
    // Its sum is the one that leads.
    property bool leading: false

    spacing: 10

    // A layout in a layout keeps the height of two lines when a narrower window needs but one.
    Column {
        Layout.fillWidth: true
        visible: root.order.title !== undefined
        spacing: 2

        AppText {
            width: parent.width
            text: root.order.title ?? ""
            font: Theme.textFont(16, 800)
        }

        AppText {
            width: parent.width
            text: root.order.name ?? ""
            color: Theme.onSurfaceVariant
        }
    }

    Repeater {
        model: root.order.rows

        FactRow {
            required property var modelData
            readonly property bool leads: root.leading && modelData.isTotal

            label: modelData.label
            value: modelData.value
            toRight: true
            ruled: true
            strong: leads
            font: Theme.textFont(leads ? 22 : 14, leads ? 800 : 600)
            ink: leads ? Theme.primary : Theme.onSurface
        }
    }
}
