import QtQuick
import QtQuick.Templates as T
import Tarsil.Widgets

// The place of short messages: the window's upper right corner, above pages and dialogs.
T.Popup {
    id: root

    required property ToastHost toasts
    // The height at the top of the window that stays free.
    property real topOffset: 0
    // Where their middle lies instead, if somebody looks there.
    property real middle: 0
    readonly property var shown: (contentItem as FadeThroughSwitcher).shown

    // No Tab leads to its button.
    function spoken(toast: var): string {
        if (!toast) return ""
        return toast.actionLabel ? `${toast.message}\n${toast.actionLabel}: F6` : toast.message
    }

    parent: T.Overlay.overlay
    x: middle > 0 ? middle - width / 2 : (parent?.width ?? 0) - width - 12
    y: topOffset + 8
    z: 1
    // Set, or a window that gets smaller would squeeze it for a moment.
    width: implicitContentWidth
    height: implicitContentHeight
    visible: toasts.current !== null || shown !== null
    closePolicy: T.Popup.NoAutoClose

    contentItem: FadeThroughSwitcher {
        value: root.toasts.current

        ToastCard {
            visible: root.shown !== null
            message: root.shown?.message ?? ""
            actionLabel: root.shown?.actionLabel ?? ""
            maximumWidth: Math.min(500, (root.parent?.width ?? 0) - 24)
            onDismissed: {
                root.toasts.dismissByUser(root.shown.id)
                x = 0
            }
            onActionRun: root.toasts.runAction(root.shown.id)
            Accessible.name: root.spoken(root.shown)
        }
    }

    Connections {
        target: root.toasts

        function onCurrentChanged() {
            if (root.toasts.current) Speech.say(root.spoken(root.toasts.current))
        }
    }
}
