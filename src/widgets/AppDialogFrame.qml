import QtQuick
import QtQuick.Templates as T

// The frame of every dialog: a title, what it holds, and its buttons. Whatever doesn't fit the window scrolls between
// them. It closes with an answer, or without one by Escape or a click beside it.
OverlayPanel {
    id: root

    default property alias body: content.body
    property alias actions: content.actions
    property string title
    property bool dismissible: true
    property bool blurred: true
    property real shade: 0.38
    property int bodyWidth: 300
    property int bodyHeight: 500
    property int titleInset: 0
    property var result

    // The user's choice; not sent when there was none.
    signal answered(value: var)
    // Enter, where no control takes it.
    signal accepted

    function answer(value: var) {
        result = value
        close()
    }

    anchors.centerIn: window
    modal: true
    focus: true
    closePolicy: dismissible ? T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside : T.Popup.NoAutoClose
    padding: 24
    bottomPadding: 20
    spacing: Theme.rowGap
    transformOrigin: T.Popup.Center
    onAboutToShow: result = undefined
    onClosed: if (result !== undefined) answered(result)

    // qmllint disable unqualified
    T.Overlay.modal: DialogBackdrop {
        blurred: root.blurred
        shade: root.shade
    }
    // qmllint enable unqualified

    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.dialogTime }
        NumberAnimation { property: "scale"; from: 0.92; to: 1; duration: Theme.dialogTime; easing.type: Easing.OutCubic }
    }
    exit: Transition {
        NumberAnimation { property: "opacity"; to: 0; duration: Theme.dialogTime / 2 }
    }

    // qmllint disable deferred-property-id
    contentItem: DialogContent {
        id: content

        title: root.title
        titleInset: root.titleInset
        spacing: root.spacing
        bodyWidth: Math.min(root.bodyWidth, (root.window?.width ?? 0) - 80)
        bodyHeight: Math.min(root.bodyHeight,
                             (root.window?.height ?? 0) - 40 - root.topPadding - root.bottomPadding - chromeHeight)
        onAccepted: root.accepted()
    }
    // qmllint enable deferred-property-id
}
