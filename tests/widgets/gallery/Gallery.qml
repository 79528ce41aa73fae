import QtQuick
import QtQuick.Controls
import Tarsil.Widgets

// A window with one page of the gallery.
ApplicationWindow {
    id: window

    required property string page

    visible: true
    title: page
    color: Theme.page

    Loader {
        anchors.fill: parent
        source: parent ? window.page + "Sample.qml" : ""
    }
}
