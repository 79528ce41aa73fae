pragma ComponentBehavior: Bound

import QtQuick
import Tarsil.Widgets

// Used, remaining and total traffic of the plan in three equal columns.
Row {
    id: root

    required property var amounts
    property int size: 14
    readonly property var labels: [qsTrId("usedTrafficLabel"), qsTrId("remainingTrafficLabel"), qsTrId("totalTrafficLabel")]
    readonly property real column: (width - 2 * spacing) / 3
    readonly property font labelFont: Theme.textFont(11, 400)
    // All labels have one size, so that the longest fits.
    readonly property real fit: column / Math.max(column, ...labels.map(label => TextWidth.of(label, labelFont)))

    spacing: 17

    Repeater {
        model: root.labels

        Column {
            id: cell

            required property string modelData
            required property int index

            width: root.column

            AppText {
                width: parent.width
                text: cell.modelData
                font: Theme.fontOf(Math.max(9, Math.floor(root.labelFont.pixelSize * root.fit)), 400)
                color: Theme.onSurfaceVariant
                maximumLineCount: 1

                Rectangle {
                    visible: cell.index > 0
                    x: -9
                    y: 2
                    width: 1
                    height: cell.height - 4
                    color: Theme.line
                }
            }

            AppText {
                width: parent.width
                text: root.amounts[cell.index]
                font: Theme.textFont(root.size, 800)
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: 10
                wrapMode: Text.NoWrap
            }
        }
    }
}
