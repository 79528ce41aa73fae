import QtQuick
import QtQuick.Templates as T
import Tarsil.Widgets

// A row of a group that has round outer corners. In a plain group the rows are flat and can't be pressed.
T.AbstractButton {
    id: control

    default property alias trailing: tail.data
    property int position: Looks.ItemPosition.startAndEnd
    property bool plain: false
    property bool selected: false
    readonly property bool first: position === Looks.ItemPosition.start || position === Looks.ItemPosition.startAndEnd
    readonly property bool last: position === Looks.ItemPosition.end || position === Looks.ItemPosition.startAndEnd
    readonly property color ground: selected ? Theme.secondaryContainer : Theme.surfaceContainer
    readonly property real wash: down ? 0.12 : hovered || visualFocus ? 0.08 : 0

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Math.max(Theme.rowHeight, implicitContentHeight + topPadding + bottomPadding)
    leftPadding: 16
    rightPadding: 16 + (tail.width ? tail.width + Theme.rowGap : 0)
    verticalPadding: Theme.gap
    hoverEnabled: !plain
    focusPolicy: plain ? Qt.NoFocus : Qt.StrongFocus

    contentItem: AppText {
        text: control.text
        color: control.selected ? Theme.primary : Theme.onSurface
        font: Theme.bodyLarge
        verticalAlignment: Text.AlignVCenter
    }

    // Corners in the middle of a group lie outside the row and are cut off.
    background: Item {
        clip: true

        Rectangle {
            y: control.first ? 0 : -radius
            width: parent.width
            height: parent.height - y + (control.last ? 0 : radius)
            radius: control.plain ? 0 : Theme.groupRadius
            color: control.plain ? "transparent" : Qt.tint(control.ground, Qt.alpha(Theme.onSurface, control.wash))
        }

        Rectangle {
            x: 14
            anchors.bottom: parent.bottom
            width: parent.width - 28
            height: 1
            visible: !control.plain && !control.last
            color: Theme.line
        }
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
