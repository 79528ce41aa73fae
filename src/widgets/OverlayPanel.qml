import QtQuick
import QtQuick.Templates as T
import Tarsil.Widgets

// What floats above a page: the ground of popups, menus and dialogs, and how they come and go. It doesn't outlast the
// page that it belongs to.
T.Popup {
    id: root

    property int radius: Theme.overlayRadius
    property int elevation: 14
    readonly property Item window: T.Overlay.overlay
    readonly property bool parentShown: parent?.visible ?? true
    // Whether a click beside it or Escape closes it. The second click of the double click that opened it doesn't.
    property bool dismissible: true
    // Then it begins on a control, which shows that the keyboard works there. One that comes while somebody types doesn't,
    // or the next blank would press it.
    property bool openedByKey: false
    // Where the keyboard was. If that is gone by the time it closes, as in a row that has become a card, what bears its
    // name has taken its place.
    property Item origin
    property string originName
    readonly property Timer opening: Timer {
        interval: Application.styleHints.mouseDoubleClickInterval
    }

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    transformOrigin: T.Popup.TopLeft
    closePolicy: !dismissible ? T.Popup.NoAutoClose
        : opening.running ? T.Popup.CloseOnEscape : T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside
    onAboutToShow: {
        opening.restart()
        const place = window?.Window.activeFocusItem
        origin = place
        originName = place?.objectName ?? ""
        // A menu that has just closed leaves the focus to the window, a page that is yet to come to its place, and one
        // whose controls the Tab key hasn't come to has it itself.
        const isBetween = place === window?.Window.contentItem || place instanceof T.StackView || place instanceof Flickable
        openedByKey = KeyboardUse.current && (isBetween || place instanceof T.AbstractButton)
    }
    onClosed: if (!origin && originName && window) KeyboardUse.comeBackTo(originName, window.Window.window)
    onParentShownChanged: if (!parentShown) close()

    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.popupTime }
        NumberAnimation { property: "scale"; from: 0.96; to: 1; duration: Theme.popupTime; easing.type: Easing.OutCubic }
    }
    exit: Transition {
        NumberAnimation { property: "opacity"; to: 0; duration: Theme.popupTime / 2 }
    }

    background: Rectangle {
        radius: root.radius
        color: Theme.overlay
        border.width: 1
        border.color: Theme.overlayLine

        SoftShadow {
            anchors.fill: parent
            z: -1
            radius: root.radius
            elevation: root.elevation
            opacity: Theme.shadowOpacity
        }
    }
}
