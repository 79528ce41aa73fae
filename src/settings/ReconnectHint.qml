import Tarsil.Settings
import Tarsil.Widgets

// Says while connected that the core takes these settings over with the next connection only.
Notice {
    required property DnsSettingsController dns

    objectName: "dns-reconnect-hint"
    visible: dns.waitsForReconnect
    icon: "sync"
    accent: Theme.waiting
    text: qsTrId("appRoutingConnectionHint")
}
