import QtQuick
import Tarsil.Support

// The chat's place in the window, above all pages. Its sheet is made when somebody first wants it.
Item {
    id: root

    required property SupportChatCache chat

    anchors.fill: parent

    Connections {
        target: root.chat

        function onChanged() {
            place.active = true
        }
    }

    // A Loader takes no bound components.
    // qmllint disable unqualified
    Loader {
        id: place

        anchors.fill: parent
        active: false
        sourceComponent: Item {
            SupportSheet { chat: root.chat }
        }
    }
    // qmllint enable unqualified
}
