import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tarsil.Widgets

// A raised part of a page. What stands in it is laid out from top to bottom.
T.Pane {
    id: root

    default property alias content: column.data
    // Whether the content is stretched in a panel that is higher than it. Else it stays at the top.
    property bool stretched: false

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    padding: Window.width < 700 ? 18 : Theme.panelMargin
    spacing: Theme.rowGap
    // Panels beside each other share the width evenly.
    Layout.fillWidth: true
    Layout.preferredWidth: 1

    // qmllint disable deferred-property-id
    contentItem: Item {
        implicitWidth: column.implicitWidth
        implicitHeight: column.implicitHeight

        ColumnLayout {
            id: column

            width: parent.width
            height: root.stretched ? parent.height : implicitHeight
            spacing: root.spacing
        }
    }
    // qmllint enable deferred-property-id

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
