import QtQuick

// Shows a value, made by `view`, which has a property of that name. When the value changes, the next view grows and
// turns into its place while the last one leaves the same way.
Item {
    id: root

    required property var value
    required property Component view
    property PopLayer layer
    property Item current

    function show() {
        const last = layer
        layer = layers.createObject(root) as PopLayer
        current = view.createObject(layer, { value: value }) as Item
        current.anchors.centerIn = layer
        if (!last) return
        layer.enter()
        last.leave()
    }

    implicitWidth: current?.implicitWidth ?? 0
    implicitHeight: current?.implicitHeight ?? 0
    onValueChanged: if (layer) show()
    Component.onCompleted: show()

    Component {
        id: layers

        PopLayer {}
    }
}
