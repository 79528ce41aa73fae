pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// All that is known of one connection, as it was when its row was pressed.
SheetFrame {
    id: root

    // { label, value }, in order
    required property var facts
    required property var chains

    title: qsTrId("details").arg(qsTrId("request"))

    ScrollColumn {
        anchors.fill: parent
        anchors.leftMargin: 20
        anchors.rightMargin: 8
        spacing: 10

        Repeater {
            model: root.facts

            FactRow {
                required property var modelData
                required property int index

                Layout.rightMargin: 12
                label: modelData.label
                value: modelData.value
                font: Theme.textFont(13, 600)
                ruled: index > 0
            }
        }

        Divider { Layout.rightMargin: 12 }

        AppText {
            text: qsTrId("proxyChains")
            color: Theme.onSurfaceVariant
        }

        Flow {
            Layout.fillWidth: true
            Layout.rightMargin: 12
            Layout.bottomMargin: 20
            spacing: 6

            Repeater {
                model: root.chains

                StatusBadge {
                    required property string modelData

                    text: modelData
                    accent: Theme.primary
                }
            }
        }
    }
}
