import QtQuick
import Tarsil.Widgets

// Copies its content and says so for a moment.
OutlinedButton {
    id: control

    required property string content

    text: qsTrId("copy")
    label: said.running ? qsTrId("copySuccess") : text
    icon.name: said.running ? "check" : "content_copy"
    onClicked: {
        Clipboard.copy(content)
        said.restart()
    }

    Timer {
        id: said

        interval: 2000
    }
}
