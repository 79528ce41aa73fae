import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// What the sign-in pages share: the brand panel in a wide window, and the form in the middle of the rest. A form that
// doesn't fit shrinks a little; one that would shrink below 85 % scrolls in its full size instead.
FocusScope {
    id: root

    default property alias items: form.data
    property alias panel: brand
    // Above the brand.
    property alias buttons: brand.buttons
    readonly property alias formWidth: form.width
    // Messages stand in the middle above the form: level with the buttons, or below them in a narrow window. Where the
    // buttons have scrolled away they take their place, or they would lie on the password.
    readonly property real middle: scroll.x + scroll.width / 2
    readonly property int messageShift: scroll.contentY > 0 ? -56 : wide ? -32 : 32
    // The part that scrolls.
    readonly property alias page: scroll
    property bool shrinks: true
    // What stays free beside the form and above it.
    property int side: wide ? 48 : 24
    property int head: wide ? 32 : 16
    // Begins the names of what the pages share.
    required property string name
    required property string title
    required property string subtitle
    readonly property bool wide: width >= 900
    readonly property real room: height - head - 28
    readonly property real fit: room / form.implicitHeight

    Rectangle {
        anchors.fill: parent
        color: Theme.surface
    }

    BrandPanel {
        id: brand

        visible: root.wide
        width: root.wide ? Math.round(root.width * 0.4) : 0
        height: root.height
        name: root.name
    }

    ScrollArea {
        id: scroll

        x: brand.width
        width: root.width - x
        height: root.height
        contentHeight: form.y + form.implicitHeight * form.scale + 28
        clip: contentHeight > height
        focus: true

        ColumnLayout {
            id: form

            x: (scroll.width - width) / 2
            y: root.head + Math.max(0, Math.round((root.room - implicitHeight * scale) / 2))
            width: Math.min(620, scroll.width - 2 * root.side)
            transformOrigin: Item.Top
            scale: !root.shrinks || root.fit < 0.85 ? 1 : Math.min(1, root.fit)
            spacing: 18

            ColumnLayout {
                Layout.bottomMargin: 12
                spacing: 12

                UnbrokenText {
                    objectName: root.name + "-page-title"
                    Layout.fillWidth: true
                    text: root.title
                    full: Theme.textFont(root.wide ? 46 : 38, 700)
                    font.letterSpacing: -0.5
                    color: Theme.primary
                }

                AppText {
                    Layout.fillWidth: true
                    text: root.subtitle
                    font: root.wide ? Theme.bodyLarge : Theme.bodyMedium
                    color: Theme.onSurfaceVariant
                }
            }
        }
    }
}
