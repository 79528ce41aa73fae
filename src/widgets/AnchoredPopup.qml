import QtQuick
import QtQuick.Templates as T

// A panel below the control that opens it. In a narrow window it is a sheet at the lower edge instead.
OverlayPanel {
    id: root

    default property alias body: column.items
    required property Item opener
    property int panelWidth: 340
    property int maximumHeight: 500

    readonly property real windowWidth: window?.width ?? 0
    readonly property real windowHeight: window?.height ?? 0
    readonly property bool anchored: windowWidth >= Theme.anchorWidth
    // Where the opener's lower left corner lies in the window.
    property point corner

    // The opener moves a little after the window's width has changed.
    readonly property Timer settling: Timer {
        interval: 50
        onTriggered: root.place()
    }

    function place() {
        corner = opener.mapToItem(window, 0, opener.height)
    }

    parent: opener
    x: (anchored ? Math.min(Math.max(corner.x, 12), Math.max(12, windowWidth - width - 12)) : 0) - corner.x
    y: (anchored ? 6 : windowHeight - height + radius - corner.y) + opener.height
    width: anchored ? Math.min(panelWidth, windowWidth - 24) : windowWidth
    height: Math.min(implicitHeight, anchored ? Math.min(maximumHeight, Math.max(0, windowHeight - corner.y - 18))
                                              : 0.85 * windowHeight + radius)
    // The sheet's lower corners lie below the window.
    bottomPadding: anchored ? 0 : radius
    modal: true
    focus: true
    onAboutToShow: place()
    onWindowWidthChanged: if (visible) settling.restart()

    // qmllint disable unqualified
    T.Overlay.modal: DialogBackdrop {
        blurred: false
        shade: root.anchored ? 0 : 0.32
    }
    // qmllint enable unqualified

    // qmllint disable deferred-property-id
    contentItem: ScrollColumn {
        id: column

        margin: 16
        focus: true
        onActiveFocusChanged: if (activeFocus && root.openedByKey) nextItemInFocusChain().forceActiveFocus()
    }
    // qmllint enable deferred-property-id
}
