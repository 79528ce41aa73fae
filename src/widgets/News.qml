import QtQuick
import Tarsil.Widgets

// Says aloud what a press has brought on the screen away from the keyboard: what appears or changes in a panel, a
// dialog or a page that loads anew, to whoever works there. What opened together with it is no news.
Item {
    id: root

    // Empty while nobody sees it.
    required property string text
    readonly property Item part: {
        const isPart = item => item instanceof Panel || item instanceof DialogGround || item instanceof RefreshArea
        let around = parent
        while (around && !isPart(around)) around = around.parent
        return around
    }
    readonly property bool isOpen: part?.visible ?? false
    property bool wasOpen: false

    function listen() {
        if (text && isOpen && wasOpen) pause.restart()
        wasOpen = isOpen
    }

    visible: false  // a layout would leave room for it
    onTextChanged: Qt.callLater(listen) // qmllint disable
    onIsOpenChanged: Qt.callLater(listen) // qmllint disable
    Component.onCompleted: wasOpen = isOpen

    // A list is empty for a moment before it comes.
    Timer {
        id: pause

        interval: 200
        onTriggered: if (root.text && KeyboardUse.isIn(root.part, root.Window.activeFocusItem)) Speech.say(root.text)
    }
}
