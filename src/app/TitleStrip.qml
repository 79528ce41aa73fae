import QtQuick
import QtQuick.Window
import Tarsil.Widgets

// Takes the place of the title bar that a Mac's window hides, beside the system's three buttons.
Rectangle {
    id: root

    readonly property var window: Window.window

    implicitHeight: 28
    color: Qt.tint(Theme.page, Qt.alpha(Theme.secondaryContainer, 0.15))

    AppText {
        anchors.centerIn: parent
        text: "Tarsil"
        font.pixelSize: 13
        font.weight: 600
        color: Theme.onSurfaceVariant
    }

    DragHandler {
        target: null
        onActiveChanged: if (active) root.window.startSystemMove()
    }

    TapHandler {
        onDoubleTapped: {
            if (root.window.visibility === Window.Maximized) root.window.showNormal()
            else root.window.showMaximized()
        }
    }
}
