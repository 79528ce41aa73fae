import QtQuick
import Tarsil.Widgets

// Takes the place of the title bar that a Mac's window hides, beside the system's three buttons. Wide views leave them
// room by themselves.
Rectangle {
    implicitHeight: Window.width <= Theme.compactWidth ? 28 : 0
    visible: implicitHeight > 0
    color: Qt.tint(Theme.page, Qt.alpha(Theme.secondaryContainer, 0.15))

    AppText {
        anchors.centerIn: parent
        text: "Tarsil"
        font.pixelSize: 13
        font.weight: 600
        color: Theme.onSurfaceVariant
    }

    WindowHandle { anchors.fill: parent }
}
