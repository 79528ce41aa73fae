import QtQuick

// A short text that is pressed. A removable one, such as a keyword, goes by the mark behind it or the Delete key.
Pressable {
    id: control

    property bool removable: false

    signal removed

    implicitHeight: Math.max(32, implicitContentHeight + topPadding + bottomPadding)
    leftPadding: 12
    rightPadding: removable ? 32 : 12
    focusPolicy: removable ? Qt.NoFocus : Qt.StrongFocus
    Keys.onDeletePressed: if (removable) removed()

    contentItem: AppText {
        text: control.text
        font: Theme.textFont(13, 500)
        color: Theme.onSurfaceVariant
        verticalAlignment: Text.AlignVCenter
        maximumLineCount: 1
        Accessible.ignored: true
    }

    background: ControlGround {
        control: control
        ink: control.removable ? "transparent" : Theme.onSurface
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
        Accessible.name: `${text} ${control.text}`
        onClicked: control.removed()
    }
}
