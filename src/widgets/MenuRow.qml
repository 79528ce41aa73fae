import QtQuick
import QtQuick.Templates as T

// A row of a floating list.
T.ItemDelegate {
    id: control

    property bool selected: false

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Math.max(40, implicitContentHeight + topPadding + bottomPadding)
    horizontalPadding: 12
    verticalPadding: Theme.gap

    contentItem: AppText {
        rightPadding: control.selected ? 28 : 0
        text: control.text
        font: Theme.textFont(14, control.selected ? 600 : 400)
        color: control.selected ? Theme.primary : Theme.onSurface
        verticalAlignment: Text.AlignVCenter

        AppIcon {
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            visible: control.selected
            name: "check"
            color: Theme.primary
        }
        Accessible.ignored: true
    }

    background: Rectangle {
        radius: 10
        color: Theme.onSurface
        opacity: control.down ? 0.12 : control.highlighted || control.hovered || control.visualFocus ? 0.08 : 0
    }
}
