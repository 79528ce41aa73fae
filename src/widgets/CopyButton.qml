import QtQuick
import Tarsil.Widgets

// Copies its content and says so for a moment.
OutlinedButton {
    id: control

    required property string content
    property string said: qsTrId("copySuccess")

    text: qsTrId("copy")
    label: moment.running ? said : text
    Accessible.name: label
    icon.name: moment.running ? "check" : "content_copy"
    onClicked: {
        Clipboard.copy(content)
        moment.restart()
    }

    Timer {
        id: moment

        interval: 2000
    }
}
