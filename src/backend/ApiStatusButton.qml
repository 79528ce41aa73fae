import QtQuick
import Tarsil.Backend
import Tarsil.Widgets

// Whether the login servers answer: a lamp at the corner of the glyph. A press tells more.
IconButton {
    id: control

    required property ApiStatusController status
    readonly property bool allFailed: !status.checking && status.endpointCount > 0 && status.reachableCount === 0

    objectName: "api-health-status-button"
    icon.name: "dns"
    text: status.checking ? qsTrId("checkingApiStatus")
        : status.endpointCount === 0 ? qsTrId("apiStatusUnavailable")
        : qsTrId("labelledValue").arg(qsTrId("apiStatus")).arg(status.percent + "%")
    onClicked: status.openDialog()

    onVisibleChanged: if (status) status.shown = visible
    Component.onCompleted: status.shown = visible
    Component.onDestruction: if (status) status.shown = false

    Rectangle {
        property real beat

        x: control.width / 2 + control.glyphSize / 7
        y: x
        z: 1  // the glyph is made later
        width: 14
        height: 14
        radius: 7
        scale: control.allFailed ? 1.1 - 0.32 * beat : 1
        opacity: control.allFailed ? 1 - 0.55 * beat : 1
        border.width: 2
        border.color: control.fill.a > 0 ? control.fill : Theme.panel
        color: {
            if (control.status.checking) return "#6f7fff"
            switch (control.status.level) {
            case ApiStatusController.ApiHealthLevel.healthy: return "#2bd984"
            case ApiStatusController.ApiHealthLevel.warning: return "#ffb020"
            case ApiStatusController.ApiHealthLevel.critical: return "#ff4d5e"
            default: return "#9ba6b5"
            }
        }

        ColorFade on color {}

        SequentialAnimation on beat {
            running: control.allFailed && control.visible && Theme.animated
            loops: Animation.Infinite

            NumberAnimation { to: 1; duration: 900 }
            NumberAnimation { to: 0; duration: 900 }
        }
    }
}
