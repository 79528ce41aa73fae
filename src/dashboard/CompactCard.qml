import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// The frame of the cards in a narrow window.
Panel {
    padding: 14
    spacing: Theme.rowGap
    Layout.fillWidth: true

    background: Rectangle {
        radius: 16
        color: Qt.alpha(Theme.panel, 0.96)
        border.width: 1
        border.color: Theme.line

        SoftShadow {
            anchors.fill: parent
            z: -1
            radius: 16
            elevation: 4
            opacity: Theme.panelShadowOpacity
        }
    }
}
