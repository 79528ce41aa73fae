import QtQuick
import QtQuick.Templates as T

// Its content is set from C++.
T.ApplicationWindow {
    id: window

    property bool titleHidden: false

    header: Loader {
        active: window.titleHidden
        source: "CompactTitleBar.qml"
    }

    // Wide views reach to the upper edge. Where they take no click there, the window is moved.
    WindowHandle {
        width: parent.width
        visible: window.titleHidden
    }
}
