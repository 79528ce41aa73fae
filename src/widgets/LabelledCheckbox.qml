import QtQuick
import QtQuick.Templates as T

// A check box with its label; the whole row is pressed.
T.CheckBox {
    id: control

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Math.max(32, implicitContentHeight + topPadding + bottomPadding)
    padding: 4
    leftPadding: 4 + 20 + 10
    opacity: enabled ? 1 : Theme.disabledOpacity

    indicator: Rectangle {
        x: 4
        anchors.verticalCenter: parent.verticalCenter
        width: 20
        height: 20
        radius: 6
        color: control.checked ? Theme.primary : "transparent"
        border.width: control.checked ? 0 : 2
        border.color: control.hovered ? Theme.onSurfaceVariant : Theme.outline

        AppIcon {
            anchors.centerIn: parent
            visible: control.checked
            name: "check"
            size: 16
            color: Theme.onPrimary
        }

        FocusRing { shown: control.visualFocus }
    }

    contentItem: AppText {
        text: control.text
        verticalAlignment: Text.AlignVCenter
        Accessible.ignored: true
    }
}
