import QtQuick
import Tarsil.Widgets

// A colour to choose. The text names it for assistive tools.
Pressable {
    id: control

    required property color swatch
    property bool selected: false
    readonly property real luminance: 0.2126 * linear(swatch.r) + 0.7152 * linear(swatch.g) + 0.0722 * linear(swatch.b)

    function linear(channel: real): real {
        return channel <= 0.04045 ? channel / 12.92 : Math.pow((channel + 0.055) / 1.055, 2.4)
    }

    implicitWidth: 64
    implicitHeight: 64
    text: swatch.toString()
    role: Accessible.RadioButton
    isOn: selected

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        radius: width / 2
        color: control.swatch

        SoftShadow {
            anchors.fill: parent
            z: -1
            radius: parent.radius
            elevation: control.selected ? 8 : 2
            opacity: Theme.shadowOpacity
        }
    }

    contentItem: Item {
        AppIcon {
            anchors.centerIn: parent
            visible: control.selected
            name: "check"
            size: 30
            color: control.luminance > 0.5 ? Qt.rgba(0, 0, 0, 0.87) : "white"
        }
    }
}
