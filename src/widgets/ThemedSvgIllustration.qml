import QtQuick
import Tarsil.Widgets

// A drawing that ships with the program, in the colours of the theme.
Item {
    id: root

    // The file below the module's pictures, such as "images/empty/log.svg".
    required property string source

    implicitWidth: 200
    implicitHeight: 200

    ThemedPicture {
        id: picture

        anchors.fill: parent
        source: ":/Tarsil/Widgets/" + root.source
        colors: [Theme.secondaryContainer, Theme.primary, Theme.surface, Theme.outlineVariant]
    }

    AppIcon {
        anchors.centerIn: parent
        visible: picture.failed
        name: "error"
        size: 40
    }
}
