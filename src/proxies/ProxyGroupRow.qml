import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// A proxy group and the node that it uses.
Pressable {
    id: control

    required property string name
    required property int type
    required property string node
    required property bool fixed
    required property bool selected
    required property bool carrier  // the traffic takes this way
    // In the order of the types.
    readonly property list<string> icons: ["tune", "speed", "alt_route", "balance", "link"]
    readonly property string used: node || qsTrId("proxiesEmpty")
    readonly property color ink: selected ? Theme.primary : Theme.onSurfaceVariant

    objectName: "proxy-group-" + name
    implicitHeight: Math.max(60, implicitContentHeight + 20)
    horizontalPadding: 10
    focusPolicy: Qt.ClickFocus
    text: name
    role: Accessible.RadioButton
    isOn: selected
    Accessible.description: carrier ? used + ", " + qsTrId("trafficGroup") : used

    contentItem: RowLayout {
        spacing: Theme.rowGap

        Rectangle {
            implicitWidth: 40
            implicitHeight: 40
            radius: 12
            color: control.selected ? Qt.alpha(Theme.primary, 0.15) : Qt.alpha(Theme.onSurface, 0.05)

            AppIcon {
                anchors.centerIn: parent
                name: control.icons[control.type]
                color: control.ink
            }
        }

        ColumnLayout {
            spacing: 2

            AppText {
                Layout.fillWidth: true
                text: control.name
                horizontalAlignment: Text.AlignLeft
                font: Theme.textFont(14, 700)
                maximumLineCount: 1
                Accessible.ignored: true
            }

            RowLayout {
                spacing: 4

                AppText {
                    Layout.fillWidth: true
                    Layout.maximumWidth: Math.ceil(implicitWidth)
                    text: control.used
                    horizontalAlignment: Text.AlignLeft
                    font: Theme.bodySmall
                    color: Theme.onSurfaceVariant
                    maximumLineCount: 1
                    Accessible.ignored: true
                }

                FixedNodeMark { visible: control.fixed }
            }
        }

        AppIcon {
            objectName: "carrier-mark"
            visible: control.carrier
            name: "swap_vert"
            size: 18
            color: Theme.primary
        }

        AppIcon {
            name: "chevron_right"
            color: control.ink
        }
    }

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        color: control.selected ? Qt.tint(Theme.overlay, Qt.alpha(Theme.primary, 0.12)) : Qt.alpha(Theme.overlay, 0)
        border.width: control.selected ? 1 : 0
        border.color: Qt.alpha(Theme.primary, 0.45)
        ringInside: true
    }
}
