import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T

// A row that is pressed as a whole, with room for something at its end.
T.AbstractButton {
    id: control

    default property alias trailing: tail.data
    property string description
    property color accent: Theme.primary
    property color ground: "transparent"
    property font titleFont: Theme.bodyLarge

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Math.max(Theme.rowHeight, implicitContentHeight + topPadding + bottomPadding)
    padding: 8
    leftPadding: 12
    rightPadding: 16 + (tail.width ? tail.width + Theme.rowGap : 0)
    opacity: enabled ? 1 : Theme.disabledOpacity
    Layout.fillWidth: true
    Accessible.description: description
    Keys.onReturnPressed: clicked()
    Keys.onEnterPressed: clicked()

    contentItem: AdvancedSettingsControlRow {
        icon: control.icon.name
        accent: control.accent
        badgeSize: 42
        title: control.text
        titleFont: control.titleFont
        description: control.description
    }

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        color: control.ground
    }

    Item {
        id: tail

        anchors.right: parent.right
        anchors.rightMargin: 16
        anchors.verticalCenter: parent.verticalCenter
        width: childrenRect.width
        height: childrenRect.height
    }
}
