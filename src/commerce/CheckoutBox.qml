import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// A part of the checkout in which the user chooses something.
Rectangle {
    id: root

    default property alias content: inside.data

    Layout.fillWidth: true
    implicitHeight: inside.implicitHeight + 28
    radius: Theme.radius
    color: "transparent"
    border.width: 1
    border.color: Theme.line

    ColumnLayout {
        id: inside

        x: 18
        y: 14
        width: parent.width - 36
        spacing: 10
    }
}
