import Tarsil.Widgets

// Tells what offline mode means before it begins.
AppDialogFrame {
    id: root

    objectName: "offline-dialog"
    title: qsTrId("enableOfflineTitle")
    subtitle: qsTrId("enableOfflineDescription")
    spoken: subtitle
    icon: "wifi_off"
    maximumWidth: 620
    onAccepted: answer(true)

    PointsBox {
        title: qsTrId("offlineModeDescriptionTitle")
        points: [
            { icon: "storage", text: qsTrId("offlineCacheContinues") },
            { icon: "wifi_off", text: qsTrId("offlineNoUpdates") },
            { icon: "check", text: qsTrId("offlineNetworkTools") }
        ]
    }

    actions: [
        TextButton {
            text: qsTrId("cancel")
            onClicked: root.answer(false)
        },
        FilledButton {
            objectName: "enable-offline-mode-button"
            text: qsTrId("enableOfflineAction")
            icon.name: "wifi_off"
            onClicked: root.answer(true)
        }
    ]
}
