import QtQuick
import QtQuick.Templates as T

// A button without a ground of its own, for the lesser actions. `icon.name` is a glyph's name; while `busy` a ring
// turns in its place and the button can't be pressed.
T.Button {
    id: control

    property color ink: Theme.primary
    property color fill: "transparent"
    property color outline: "transparent"
    property bool busy: false

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Math.max(Theme.buttonHeight, implicitContentHeight + topPadding + bottomPadding)
    horizontalPadding: 20
    verticalPadding: Theme.gap
    enabled: !busy
    opacity: enabled ? 1 : Theme.disabledOpacity
    // In a dialog Enter would mean the main button instead.
    Keys.onReturnPressed: clicked()
    Keys.onEnterPressed: clicked()

    contentItem: ButtonLabel {
        text: control.text
        icon: control.icon.name
        busy: control.busy
        ink: control.ink
    }

    background: ControlGround {
        control: control
        ink: control.ink
        color: control.fill
        border.width: control.outline.a > 0 ? 1 : 0
        border.color: control.outline
    }
}
