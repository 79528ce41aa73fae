import QtQuick
import QtQuick.Templates as T

// A button that shows only its glyph. The text is what it is called: a hint shows it, and assistive tools read it.
T.Button {
    id: control

    property color ink: Theme.onSurfaceVariant
    property color fill: "transparent"
    property int size: Theme.buttonHeight

    implicitWidth: size
    implicitHeight: size
    opacity: enabled ? 1 : Theme.disabledOpacity

    contentItem: AppIcon {
        name: control.icon.name
        color: control.ink
        size: control.size / 2
    }

    background: ControlGround {
        control: control
        ink: control.ink
        color: control.fill
        radius: control.size * 0.35
    }

    HoverHint {
        text: control.text
        wanted: control.hovered || control.visualFocus
    }
}
