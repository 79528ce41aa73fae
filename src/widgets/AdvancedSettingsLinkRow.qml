import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T

// A row in a panel that leads somewhere.
T.Button {
    id: control

    property color accent: Theme.primary
    property string description
    property string trailingIcon: "chevron_right"

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Math.max(Theme.rowHeight, implicitContentHeight + topPadding + bottomPadding)
    padding: 10
    rightPadding: 14
    opacity: enabled ? 1 : Theme.disabledOpacity
    Layout.fillWidth: true
    Accessible.description: description

    contentItem: AdvancedSettingsControlRow {
        icon: control.icon.name
        accent: control.accent
        badgeSize: 42
        title: control.text
        description: control.description
        narrowWidth: 0

        AppIcon {
            visible: name !== ""
            name: control.trailingIcon
        }
    }

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        color: Theme.tile
    }
}
