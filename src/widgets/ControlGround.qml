import QtQuick
import QtQuick.Templates as T

// The ground of what is pressed: hover and press lay the text's colour over it.
Rectangle {
    id: root

    required property T.AbstractButton control
    required property color ink
    // For rows that reach to the edge of a list.
    property alias ringInside: ring.inside
    property alias ringColor: ring.ink
    // How much of the ink lies on the colour.
    readonly property alias inked: veil.opacity

    radius: Theme.radius
    color: "transparent"

    Rectangle {
        id: veil

        anchors.fill: parent
        radius: root.radius
        color: root.ink
        opacity: root.control.down ? 0.12 : root.control.hovered && root.control.enabled ? 0.08 : 0

        Behavior on opacity { NumberAnimation { duration: 100 } }
    }

    FocusRing {
        id: ring

        control: root.control
    }
}
