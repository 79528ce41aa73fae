import QtQuick
import Tarsil.Widgets

// Tickets also load by themselves. Whoever uses it locks it meanwhile: if it were off, a screen reader would leave the
// messages for it.
IconButton {
    icon.name: "refresh"
    text: qsTrId("ticketRefresh")
    onClicked: Speech.say(qsTrId("loading"))
}
