import QtQuick
import Tarsil.Widgets

// What stands in AppDialogFrame, from top to bottom.
FocusScope {
    id: root

    required property string title
    required property int titleInset
    property alias body: scroll.items
    property alias actions: buttons.data
    required property real spacing
    required property int bodyWidth
    required property int bodyHeight
    readonly property real chromeHeight: (title ? titleText.height + 16 : 0) + (buttons.height ? buttons.height + 20 : 0)

    signal accepted

    implicitWidth: bodyWidth
    implicitHeight: chromeHeight + scroll.height
    focus: true
    Accessible.role: Accessible.Dialog
    Accessible.name: title
    Keys.onReturnPressed: accepted()
    Keys.onEnterPressed: accepted()

    AppText {
        id: titleText

        x: root.titleInset
        width: parent.width - 2 * x
        visible: root.title !== ""
        text: root.title
        font: Theme.titleLarge
    }

    ScrollColumn {
        id: scroll

        y: root.title ? titleText.height + 16 : 0
        width: parent.width
        height: Math.min(root.bodyHeight, implicitHeight)
        spacing: root.spacing
        focus: true
    }

    WrapRow {
        id: buttons

        anchors.bottom: parent.bottom
        width: parent.width
        toRight: true
    }
}
