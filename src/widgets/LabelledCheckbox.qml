import QtQuick

// A check box with its label; the whole row is pressed.
Pressable {
    id: control

    property bool value: false

    signal toggled(value: bool)

    implicitHeight: Math.max(32, implicitContentHeight + topPadding + bottomPadding)
    padding: 4
    leftPadding: 4 + 20 + 10
    isOn: value
    // Enter is for the form that it stands in.
    pressKeys: [Qt.Key_Space]
    onClicked: toggled(!value)

    background: Item {
        ControlGround {
            x: 4
            anchors.verticalCenter: parent.verticalCenter
            width: 20
            height: 20
            control: control
            ink: control.value ? Theme.onPrimary : Theme.onSurface
            radius: 6
            color: control.value ? Theme.primary : "transparent"
            border.width: control.value ? 0 : 2
            border.color: control.hovered ? Theme.onSurfaceVariant : Theme.outline

            AppIcon {
                anchors.centerIn: parent
                visible: control.value
                name: "check"
                size: 16
                color: Theme.onPrimary
            }
        }
    }

    contentItem: AppText {
        text: control.text
        verticalAlignment: Text.AlignVCenter
        Accessible.ignored: true
    }
}
