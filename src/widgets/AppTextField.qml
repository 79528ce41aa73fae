import QtQuick
import QtQuick.Templates as T

// One line of text to fill in.
T.TextField {
    id: control

    property string label
    // What is wrong with the text; empty while nothing is.
    property string error
    property int radius: Theme.radius

    implicitWidth: 280
    implicitHeight: topInset + bottomInset + Math.max(48, contentHeight + 24)
    topInset: ground.labelHeight
    bottomInset: ground.errorHeight
    topPadding: topInset
    bottomPadding: bottomInset
    leftPadding: 16
    rightPadding: 16
    verticalAlignment: Text.AlignVCenter
    font: Theme.bodyMedium
    color: Theme.onSurface
    placeholderTextColor: Theme.onSurfaceVariant
    selectionColor: Theme.primary
    selectedTextColor: Theme.onPrimary
    selectByMouse: true
    opacity: enabled ? 1 : Theme.disabledOpacity
    Accessible.name: label || placeholderText
    Accessible.description: error

    AppText {
        x: control.leftPadding
        y: control.topPadding
        width: control.width - control.leftPadding - control.rightPadding
        height: control.height - control.topPadding - control.bottomPadding
        visible: control.length === 0 && control.preeditText === ""
        text: control.placeholderText
        font: control.font
        color: control.placeholderTextColor
        verticalAlignment: Text.AlignVCenter
        maximumLineCount: 1
        Accessible.ignored: true
    }

    FieldGround {
        id: ground

        z: -1
        y: control.topInset
        width: control.width
        height: control.height - control.topInset - control.bottomInset
        field: control
        label: control.label
        error: control.error
        radius: control.radius
    }
}
