import QtQuick
import Tarsil.Widgets

// The one action that floats above a list.
IconButton {
    size: 56
    ink: Theme.primary
    fill: Theme.secondaryContainer

    SoftShadow {
        anchors.fill: parent
        z: -2
        radius: 20
        elevation: 6
        opacity: Theme.shadowOpacity
    }
}
