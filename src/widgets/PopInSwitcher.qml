import QtQuick
import Tarsil.Widgets

// Shows a value, made by `view`, which has a property of that name. When the value changes, the next view grows and
// turns into its place while the last one leaves the same way.
Item {
    id: root

    required property var value
    required property Component view
    property PopLayer shownLayer
    property Item current

    function show() {
        const last = shownLayer
        const isUsed = KeyboardUse.isIn(last, Window.activeFocusItem)
        shownLayer = layers.createObject(root) as PopLayer
        current = view.createObject(shownLayer, { value: value }) as Item
        current.anchors.centerIn = shownLayer
        if (isUsed) current.forceActiveFocus()
        if (!last) return
        shownLayer.enter()
        last.leave()
    }

    implicitWidth: current?.implicitWidth ?? 0
    implicitHeight: current?.implicitHeight ?? 0
    onValueChanged: if (shownLayer) show()
    Component.onCompleted: show()

    Component {
        id: layers

        PopLayer {}
    }
}
