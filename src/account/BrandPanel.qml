import QtQuick
import Tarsil.Widgets

// The left pane of the sign-in pages in a wide window: buttons at its top, the brand below them.
Item {
    id: root

    default property alias buttons: top.data
    required property string name
    property string footer
    // How much of the free height lies above the brand.
    required property real share
    readonly property real room: height - top.y - top.height - 28 - foot.height

    clip: true

    BrandBackground {
        anchors.fill: parent
        dark: Theme.dark
        source: Qt.point(lockup.x + lockup.width / 2, lockup.y + (lockup.mark.y + lockup.mark.height / 2) * lockup.scale)
        sourceSize: lockup.mark.width * lockup.scale
    }

    Flow {
        id: top

        x: 32
        y: 30
        width: parent.width - 64
        spacing: 12
    }

    BrandLockup {
        id: lockup

        objectName: root.name + "-brand-lockup"
        x: (parent.width - width) / 2
        y: Math.round(top.y + top.height + (root.room - height * scale) * root.share)
        transformOrigin: Item.Top
        // A window may be lower than the brand.
        scale: Math.max(0, Math.min(1, (root.room - 16) / height))
    }

    AppText {
        id: foot

        anchors.bottom: parent.bottom
        anchors.bottomMargin: 28
        width: parent.width
        text: root.footer
        font: Theme.bodySmall
        color: Qt.alpha("white", 0.7)
        horizontalAlignment: Text.AlignHCenter
    }
}
