import QtQuick
import QtQuick.Window

// Where the system's title bar would be: the window is moved by it, and a double click maximises it.
Item {
    id: root

    readonly property var window: Window.window

    implicitHeight: 28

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
