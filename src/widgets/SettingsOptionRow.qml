import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T

// A row of a quick panel: an option that is chosen or not, or a setting with something to show at its end.
T.AbstractButton {
    id: control

    default property alias trailing: tail.data
    property bool selected: false
    readonly property bool hasTrailing: tail.children.length > 0

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Math.max(Theme.pickerHeight, implicitContentHeight + topPadding + bottomPadding)
    padding: Theme.gap
    rightPadding: Theme.gap + (hasTrailing ? tail.width + Theme.rowGap : 0)
    opacity: enabled ? 1 : Theme.disabledOpacity
    Layout.fillWidth: true
    Accessible.checkable: true
    Accessible.checked: selected

    contentItem: RowLayout {
        spacing: 16

        AppIcon {
            name: control.icon.name
            size: 30
            color: control.selected ? Theme.primary : Theme.onSurfaceVariant
        }

        AppText {
            Layout.fillWidth: true
            text: control.text
            font: control.selected ? Theme.textFont(16, 600) : Theme.bodyLarge
            color: control.selected ? Theme.primary : Theme.onSurface
        }

        AppIcon {
            visible: control.selected && !control.hasTrailing
            name: "check"
            size: 24
            color: Theme.primary
        }
    }

    background: ControlGround {
        control: control
        ink: Theme.onSurface
    }

    Item {
        id: tail

        anchors.right: parent.right
        anchors.rightMargin: Theme.gap
        anchors.verticalCenter: parent.verticalCenter
        width: childrenRect.width
        height: childrenRect.height
    }
}
