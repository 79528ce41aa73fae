import QtQuick
import QtQuick.Templates as T

// Its content is set from C++.
T.ApplicationWindow {
    id: window

    property bool titleHidden: false

    header: Loader {
        active: window.titleHidden
        source: "TitleStrip.qml"
    }
}
