import QtQuick
import Tarsil.Widgets

// A button that shows only its glyph. The text is what it is called: a hint shows it, and assistive tools read it.
Pressable {
    id: control

    property color ink: Theme.onSurfaceVariant
    property color fill: "transparent"
    property color ringColor: Theme.primary
    property int size: Theme.buttonHeight
    property int glyphSize: size / 2
    property int radius: size * 0.35
    // A red dot at the glyph's corner: something new waits there.
    property bool marked: false
    // Whoever has pressed it knows what it is called.
    property bool known: false
    property alias hintAbove: hint.above

    implicitWidth: size
    implicitHeight: size
    // Assistive tools don't tell of its ring.
    Accessible.name: busy ? qsTrId("loading") : text
    onPressed: known = true
    onHoveredChanged: if (hovered) known = false

    contentItem: Item {
        AppIcon {
            anchors.centerIn: parent
            visible: !control.busy
            name: control.icon.name
            color: control.ink
            size: control.glyphSize
            dot: control.marked
        }

        BusyRing {
            anchors.centerIn: parent
            active: control.busy
            color: control.ink
        }
    }

    background: ControlGround {
        control: control
        ink: control.ink
        color: control.fill
        ringColor: control.ringColor
        radius: control.radius
    }

    HoverHint {
        id: hint

        text: control.text
        wanted: control.hovered && !control.known || KeyboardUse.current && control.visualFocus
    }
}
