import QtQuick
import QtQuick.Layouts

// A line between the parts of a panel.
Rectangle {
    implicitWidth: 100
    implicitHeight: 1
    Layout.fillWidth: true
    color: Theme.line
}
