import QtQuick

// A button without a ground of its own, for the lesser actions. `icon.name` is a glyph's name; while `busy` a ring
// turns in its place.
Pressable {
    id: control

    // A page's main action.
    property bool large: false
    // What it does can't be undone.
    property bool dangerous: false
    // Its words begin where the texts above them do; only the ground reaches out.
    property bool flush: false

    property color ink: dangerous ? Theme.error : Theme.primary
    property color fill: "transparent"
    property color outline: "transparent"
    property Gradient gradient
    property string label: text
    property bool iconLast: false
    // Its text gets smaller where it doesn't fit, instead of taking a second line.
    property bool shrinks: false
    property int radius: Theme.radius

    implicitHeight: Math.max(large ? Theme.mainButtonHeight : Theme.buttonHeight,
                             implicitContentHeight + topPadding + bottomPadding)
    horizontalPadding: large ? 28 : fill.a + outline.a > 0 ? 20 : 14
    verticalPadding: Theme.gap
    leftPadding: flush ? 0 : horizontalPadding
    rightPadding: leftPadding
    leftInset: flush ? -horizontalPadding : 0
    rightInset: leftInset

    contentItem: ButtonLabel {
        text: control.label
        font: control.large ? Theme.textFont(16, 600) : Theme.button
        icon: control.icon.name
        iconLast: control.iconLast
        shrinks: control.shrinks
        busy: control.busy
        ink: control.ink
    }

    background: ControlGround {
        control: control
        ink: control.ink
        radius: control.radius
        color: control.fill
        gradient: control.gradient
        border.width: control.outline.a > 0 ? 1 : 0
        border.color: control.outline
    }
}
