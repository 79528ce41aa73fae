import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tarsil.Widgets

// What the sign-in pages share: the brand panel in a wide window, and the form in the middle of the rest. A form that
// doesn't fit shrinks a little; one that would shrink below 80 % scrolls in its full size instead.
FocusScope {
    id: root

    default property alias items: form.data
    property alias panel: brand
    // Above the brand.
    property alias buttons: brand.buttons
    readonly property alias formWidth: form.width
    // Messages stand in the middle above the form: level with the buttons, or below them in a narrow window. Where the
    // buttons have scrolled away they take their place, or they would lie on the password.
    readonly property real middle: (brand.width + width) / 2
    readonly property int messageShift: scroll.contentY > 0 ? -56 : wide ? -32
        : hasBack ? form.y + back.height * form.scale - 60 : 32
    // The part that scrolls.
    readonly property alias page: scroll
    // Comes and goes: below the form's button, so that a second click at the same place finds the button again, or below
    // the field that it is about.
    property Item notice: null
    // It lies above the login page, to which it leads back.
    property bool hasBack: false
    // Between two pages: how far the form is from its place, of 30. The brand panel stands still; only the brand glides.
    property real shift: 0
    readonly property real away: Math.abs(shift) / 30
    // What stays free beside the form and above it.
    property int side: wide ? 48 : 24
    property int head: wide ? 32 : 16
    // Begins the names of what the pages share.
    required property string name
    required property string title
    required property string subtitle
    // The messages below its fields make room downwards, as the notice does. If they resized the page, all would jump.
    required property Form checked
    readonly property bool wide: width >= 900
    readonly property real room: height - head - 28
    readonly property real messages: checked.fields.reduce((sum, field) => sum + field.bottomInset,
        notice?.visible ? notice.height + (notice.parent as ColumnLayout).spacing : 0)
    readonly property real usualHeight: form.implicitHeight - messages
    readonly property real fit: room / usualHeight

    function leave() {
        (T.StackView.view as PageStack)?.back()
    }

    BrandPanel {
        id: brand

        visible: root.wide
        width: root.wide ? Math.round(root.width * 0.4) : 0
        height: root.height
        name: root.name
        // To where the login page has it.
        share: root.hasBack ? 1 / 3 + root.away * (3 / 7 - 1 / 3) : 3 / 7
        buttons: TopBarButton {
            objectName: root.name + "-back-button"
            visible: root.hasBack
            overBrand: true
            icon.name: "arrow_back"
            text: qsTrId("backToLogin")
            onClicked: root.leave()
        }
    }

    ScrollArea {
        id: scroll

        x: brand.width + root.shift
        width: root.width - brand.width
        opacity: 1 - root.away
        height: root.height
        contentHeight: Math.max(height, form.y + form.implicitHeight * form.scale + 28)
        clip: contentHeight > height
        focus: true

        ColumnLayout {
            id: form

            x: (scroll.width - width) / 2
            // In the middle of what is free.
            y: root.head + Math.max(0, Math.round((root.room - root.usualHeight * scale) / 2))
            width: Math.min(620, scroll.width - 2 * root.side)
            transformOrigin: Item.Top
            scale: root.fit < 0.8 ? 1 : Math.min(1, root.fit)
            spacing: 18

            IconButton {
                id: back

                objectName: root.name + "-mobile-back-button"
                Layout.leftMargin: -10
                visible: root.hasBack && !root.wide
                icon.name: "arrow_back"
                text: qsTrId("backToLogin")
                onClicked: root.leave()
            }

            ColumnLayout {
                Layout.bottomMargin: 12
                spacing: 12

                UnbrokenText {
                    objectName: root.name + "-page-title"
                    Layout.fillWidth: true
                    text: root.title
                    full: Theme.applicationFont
                        && Qt.font({ pixelSize: Math.round((root.wide ? 46 : 38) * Theme.scale), weight: 700, letterSpacing: -0.5 })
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
