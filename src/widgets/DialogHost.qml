import QtQuick
import QtQuick.Controls
import Tarsil.Widgets

// Shows the dialogs that C++ asks for. One stands in the window.
Item {
    id: root

    required property Dialogs dialogs

    function show(request: ViewRequest) {
        const component = Qt.createComponent(request.view)
        const dialog = component.createObject(root, request.properties) as AppDialogFrame
        if (!dialog) {
            console.warn(component.errorString())
            request.answer(undefined)
            return
        }
        dialog.closed.connect(() => {
            request.answer(dialog.result)
            dialog.destroy?.()  // gone already if the window ends
        })
        request.withdrawn.connect(dialog.close)
        dialog.open()
    }

    // Whatever opened them, dialogs and sheets lay the same darkness over the page.
    Binding {
        target: root.dialogs
        property: "isOpen"
        value: Array.from(root.Overlay.overlay?.children ?? []).some(item => item instanceof DialogBackdrop)
    }

    Connections {
        target: root.dialogs

        function onRequested(request: ViewRequest) {
            root.show(request)
        }
    }
}
