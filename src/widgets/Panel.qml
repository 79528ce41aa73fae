import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tarsil.Widgets

// A raised part of a page. What stands in it is laid out from top to bottom.
T.Pane {
    id: root

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    padding: Theme.panelMargin
    spacing: Theme.rowGap
    // Panels beside each other share the width evenly.
    Layout.fillWidth: true
    Layout.preferredWidth: 1

    contentItem: ColumnLayout {
        spacing: root.spacing
    }

    background: Rectangle {
        radius: Theme.panelRadius
        color: Theme.panel
        border.width: 1
        border.color: Theme.line

        SoftShadow {
            anchors.fill: parent
            z: -1
            radius: Theme.panelRadius
            opacity: Theme.panelShadowOpacity
        }
    }
}
