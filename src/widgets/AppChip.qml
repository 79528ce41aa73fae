import QtQuick
import QtQuick.Templates as T
import Tarsil.Widgets

// A short text that is pressed, or that can be removed by the mark behind it.
T.AbstractButton {
    id: control

    property int type: Looks.ChipType.action
    readonly property bool removable: type === Looks.ChipType.remove

    signal triggered

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Math.max(32, implicitContentHeight + topPadding + bottomPadding)
    leftPadding: 12
    rightPadding: removable ? 32 : 12
    opacity: enabled ? 1 : Theme.disabledOpacity
    font: Theme.textFont(13, 500)
    onClicked: if (!removable) triggered()
    Keys.onDeletePressed: if (removable) triggered()

    contentItem: AppText {
        text: control.text
        font: control.font
        color: Theme.onSurfaceVariant
        verticalAlignment: Text.AlignVCenter
        maximumLineCount: 1
        Accessible.ignored: true
    }

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        radius: height / 2
        color: Theme.tile
        border.width: 1
        border.color: Theme.line
    }

    IconButton {
        anchors.right: parent.right
        anchors.rightMargin: 4
        anchors.verticalCenter: parent.verticalCenter
        visible: control.removable
        size: 24
        icon.name: "close"
        text: qsTrId("remove")
        onClicked: control.triggered()
    }
}
