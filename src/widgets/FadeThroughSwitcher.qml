import QtQuick

// Fades what it holds out and in again when `value` changes. Its content shows `shown`, which changes in between.
Item {
    id: root

    default property alias content: slot.data
    required property var value
    property var shown: value
    readonly property bool running: change.running

    implicitWidth: slot.childrenRect.width
    implicitHeight: slot.childrenRect.height
    onValueChanged: if (value !== shown) change.restart()

    Item {
        id: slot

        anchors.fill: parent
    }

    SequentialAnimation {
        id: change

        NumberAnimation { target: slot; property: "opacity"; to: 0; duration: 90 }
        ScriptAction { script: root.shown = root.value }
        ParallelAnimation {
            NumberAnimation { target: slot; property: "opacity"; to: 1; duration: 210 }
            NumberAnimation { target: slot; property: "scale"; from: 0.92; to: 1; duration: 210; easing.type: Easing.OutCubic }
        }
    }
}
