import QtQuick
import QtQuick.Layouts
import Tarsil.Dashboard
import Tarsil.Widgets

// The node in use, its latency, and the way to another one.
Pressable {
    id: control

    required property DashboardController dashboard
    readonly property bool offline: dashboard.nodeOnline === false
    readonly property bool dead: offline || dashboard.latencyGrade === DashboardController.LatencyGrade.failed
    readonly property bool untested: dashboard.latencyGrade === DashboardController.LatencyGrade.untested

    implicitWidth: 400
    implicitHeight: Math.max(60, implicitContentHeight + topPadding + bottomPadding)
    leftPadding: 12
    rightPadding: 14
    verticalPadding: 8
    text: qsTrId("labelledValue").arg(qsTrId("switchNode")).arg(dashboard.node)
    Accessible.description: offline ? qsTrId("nodeBackendOffline") : dashboard.latencyText
    onClicked: dashboard.chooseNode()

    // qmllint disable deferred-property-id
    contentItem: RowLayout {
        spacing: 12

        SettingsIconBadge {
            icon: "public"
            flag: control.dashboard.flag
            accent: Theme.primary
            size: 40
            radius: 20
        }

        ColumnLayout {
            spacing: 1

            AppText {
                Layout.fillWidth: true
                text: qsTrId("currentNode")
                font: Theme.bodySmall
                color: Theme.onSurfaceVariant
                maximumLineCount: 1
                Accessible.ignored: true
            }

            AppText {
                objectName: "current-node"
                Layout.fillWidth: true
                text: control.dashboard.node
                font: Theme.textFont(16, 700)
                // A short one is made smaller before it is cut.
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: 0.85 * font.pixelSize
                maximumLineCount: 1
                Accessible.ignored: true
            }
        }

        OnlineStatusDot {
            Layout.rightMargin: -6
            online: control.dashboard.nodeOnline
            size: 8
        }

        // Where it would take the name's room, the figure says enough.
        AppText {
            readonly property string whole: control.offline ? qsTrId("offline") : control.dashboard.latencyText
            readonly property real room: control.width * 0.3 - 14

            objectName: "current-node-latency"
            Layout.maximumWidth: room
            text: TextWidth.of(whole, font) > room ? whole.replace(/^\D+(?=\d)/, "") : whole
            font: Theme.textFont(13, 700)
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: 10
            wrapMode: Text.NoWrap
            color: control.dead ? Theme.error
                : control.untested || !control.dashboard.nodeOnline ? Theme.onSurfaceVariant
                : Theme.dark ? "#56d99c" : "#008854"
            Accessible.ignored: true
        }

        AppIcon {
            Layout.leftMargin: -4
            name: "expand_more"
            size: 22
        }
    }
    // qmllint enable deferred-property-id

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        color: Theme.dark ? Theme.surface : Theme.panel
        radius: 16
        border.width: 1
        border.color: Theme.line
    }
}
