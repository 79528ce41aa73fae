import QtQuick
import Tarsil.Widgets

// One line of the log, which can be marked and copied.
Item {
    id: root

    // { text, level, time }
    required property var entry
    readonly property var inks: ({
        debug: Theme.onSurfaceVariant,
        info: Theme.onSurface,
        warning: Theme.tertiary,
        error: Theme.error,
        silent: Theme.outline
    })

    signal levelChosen(level: string)

    implicitHeight: text.height + level.height + 33
    // The arrow keys go from line to line.
    Accessible.role: Accessible.ListItem
    Accessible.name: entry.text

    Rectangle {
        anchors.fill: parent
        anchors.margins: 3
        anchors.leftMargin: -12
        anchors.rightMargin: -12
        radius: Theme.radius
        color: "transparent"

        FocusRing {
            control: root
            inside: true
        }
    }

    SelectableText {
        id: text

        objectName: "log-text"
        y: 13
        width: parent.width
        text: root.entry.text
        color: root.inks[root.entry.level]
        wrapMode: TextEdit.WrapAtWordBoundaryOrAnywhere
        Accessible.ignored: true
    }

    AppChip {
        id: level

        y: text.y + text.height + 8
        implicitHeight: 28
        focusPolicy: Qt.NoFocus
        text: root.entry.level
        onClicked: root.levelChosen(text)
    }

    AppText {
        anchors.right: parent.right
        anchors.verticalCenter: level.verticalCenter
        text: root.entry.time
        font: Theme.bodySmall
        color: Theme.onSurfaceVariant
    }
}
