import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T

// A flat box with a border. What stands in it is laid out from top to bottom.
T.Pane {
    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    padding: 16
    Layout.fillWidth: true

    contentItem: ColumnLayout {
        spacing: Theme.rowGap
    }

    background: Rectangle {
        radius: Theme.radius
        color: Theme.tile
        border.width: 1
        border.color: Theme.line
    }
}
