pragma ComponentBehavior: Bound

import QtQuick
import Tarsil.Widgets

// One connection: where it goes, whose it is, and through what.
Pressable {
    id: control

    // { network, host, rest, summary, chains }
    required property var entry
    property bool marked: false

    signal keywordChosen(keyword: string)

    verticalPadding: 13
    horizontalPadding: 12
    bottomPadding: 6
    focusPolicy: Qt.ClickFocus
    text: entry.network + entry.host + entry.rest
    Accessible.description: entry.summary

    // qmllint disable deferred-property-id
    contentItem: Column {
        // One text to read, but the host stands out.
        Row {
            id: address

            width: parent.width

            AppText {
                id: network

                text: control.entry.network
                color: Theme.onSurfaceVariant
                Accessible.ignored: true
            }

            AppText {
                id: host

                width: Math.min(implicitWidth, address.width - network.width)
                text: control.entry.host
                font: Theme.textFont(14, 700)
                maximumLineCount: 1
                Accessible.ignored: true
            }

            AppText {
                width: Math.max(0, address.width - network.width - host.width)
                text: control.entry.rest
                color: Theme.onSurfaceVariant
                maximumLineCount: 1
                Accessible.ignored: true
            }
        }

        AppText {
            width: parent.width
            topPadding: 6
            // An amount stays beside its arrow.
            text: control.entry.summary.replace(/ (?=[↑↓])/g, "\u00a0")
            font: Theme.bodySmall
            color: Theme.onSurfaceVariant
            maximumLineCount: 2
            Accessible.ignored: true
        }

        Item { width: 1; height: 8 }

        ListView {
            width: parent.width
            height: Math.ceil(metrics.height) + 20
            orientation: ListView.Horizontal
            boundsBehavior: Flickable.StopAtBounds
            interactive: contentWidth > width
            clip: interactive
            spacing: 6
            model: control.entry.chains

            delegate: AppChip {
                required property string modelData

                implicitHeight: Math.ceil(metrics.height) + 12
                focusPolicy: Qt.NoFocus
                text: modelData
                onClicked: control.keywordChosen(modelData)
            }
        }

        FontMetrics {
            id: metrics

            font: Theme.bodySmall
        }
    }
    // qmllint enable deferred-property-id

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        color: control.marked ? Theme.tile : "transparent"
        ringInside: true
    }
}
