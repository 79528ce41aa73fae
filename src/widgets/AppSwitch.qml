import QtQuick
import QtQuick.Templates as T

// A switch. The text names it for assistive tools and isn't shown: the row around it says it already.
T.Switch {
    id: control

    // From 0 (off) to 1 (on).
    property real glide: visualPosition

    implicitWidth: 52
    implicitHeight: 32
    opacity: enabled ? 1 : Theme.disabledOpacity

    Behavior on glide {
        enabled: !control.down
        NumberAnimation { duration: Theme.changeTime; easing.type: Easing.OutCubic }
    }

    indicator: Rectangle {
        width: control.width
        height: control.height
        radius: height / 2
        color: Qt.tint(Theme.surfaceContainerHighest, Qt.alpha(Theme.primary, control.glide))

        Rectangle {
            x: (parent.height - width) / 2 + control.glide * (parent.width - parent.height)
            anchors.verticalCenter: parent.verticalCenter
            width: 16 + 8 * control.glide
            height: width
            radius: width / 2
            color: Qt.tint(Theme.outline, Qt.alpha(Theme.onPrimary, control.glide))
        }

        FocusRing { shown: control.visualFocus }
    }
}
