import QtQuick
import Tarsil.Widgets

// Marks the node that the user has fixed in a group which else chooses by itself.
AppIcon {
    id: root

    readonly property string meaning: qsTrId("已固定此节点。再次点击即可恢复自动选择。")

    name: "push_pin"
    size: 14
    color: Theme.primary
    Accessible.role: Accessible.StaticText
    Accessible.name: meaning

    HoverHandler { id: pointer }

    HoverHint {
        text: root.meaning
        wanted: pointer.hovered
    }
}
