import Tarsil.Commerce
import Tarsil.Widgets

// Keeps an address from signing in, or lets it in again.
TightButton {
    required property bool blocked

    horizontalPadding: 10
    text: blocked ? qsTrId("unblockLoginIp") : qsTrId("blockLoginIp")
    icon.name: blocked ? "lock_open" : "block"
    ink: blocked ? Theme.primary : Theme.onSurfaceVariant
    fill: "transparent"
    outline: "transparent"
}
