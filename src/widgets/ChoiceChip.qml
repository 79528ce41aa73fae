import QtQuick
import QtQuick.Templates as T

// One of several choices beside each other.
T.AbstractButton {
    id: control

    property bool selected: false

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Math.max(34, implicitContentHeight + topPadding + bottomPadding)
    horizontalPadding: 16
    verticalPadding: 6
    opacity: enabled ? 1 : Theme.disabledOpacity
    Accessible.role: Accessible.RadioButton
    Accessible.checked: selected

    contentItem: AppText {
        text: control.text
        font: Theme.textFont(13, 600)
        color: control.selected ? Theme.primary : Theme.onSurfaceVariant
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
        maximumLineCount: 1
        Accessible.ignored: true
    }

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        radius: height / 2
        color: control.selected ? Theme.secondaryContainer : "transparent"
        border.width: control.selected ? 0 : 1
        border.color: Theme.line
    }
}
