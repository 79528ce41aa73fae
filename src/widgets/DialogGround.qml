import QtQuick
import QtQuick.Templates as T
import Tarsil.Widgets

// Holds what stands in a dialog or a sheet. Another one above it covers it like the page.
PageGround {
    id: root

    required property T.Popup dialog

    focus: true
    covered: {
        // Of one that is just opening the place isn't settled.
        const layers = dialog.opened ? Array.from(T.Overlay.overlay.children) : []
        return layers.slice(layers.indexOf(parent) + 1).some(item => item instanceof DialogBackdrop)
    }
}
