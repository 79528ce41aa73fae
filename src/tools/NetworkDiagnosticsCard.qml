import QtQuick
import QtQuick.Layouts
import Tarsil.Tools
import Tarsil.Widgets

// Finds out where the way to the internet is broken, and saves the logs for support.
Panel {
    id: card

    required property DiagnosticsCardController diagnostics
    readonly property color ink: diagnostics.good ? Theme.good : Theme.error

    objectName: "advanced-diagnostic-card"

    AdvancedSettingsCardHeader {
        icon.name: "monitor_heart"
        accent: Theme.green
        text: qsTrId("logs")
        description: qsTrId("logsDesc")
    }

    AppText {
        objectName: "advanced-network-diagnostic-selection"
        Layout.fillWidth: true
        text: card.diagnostics.selection
        font: Theme.description
        color: Theme.onSurfaceVariant
        // The wide colon's font would make some lines higher.
        lineHeightMode: Text.FixedHeight
        lineHeight: 20 * Theme.scale
    }

    TextButton {
        objectName: "advanced-run-network-diagnostics"
        Layout.fillWidth: true
        text: qsTrId("runNetworkDiagnostics")
        icon.name: "troubleshoot"
        fill: Theme.tile
        busy: card.diagnostics.running
        onBusyChanged: if (!busy) growth.restart()
        onClicked: card.diagnostics.runDiagnostic()
    }

    // Below the button, at the lower edge of a window, a report would come unseen.
    RevealTimer {
        id: growth

        item: result
        interval: 50
    }

    Rectangle {
        id: result

        objectName: "advanced-network-diagnostic-result"
        Layout.fillWidth: true
        visible: card.diagnostics.report.length > 0
        implicitHeight: report.implicitHeight + 30
        radius: Theme.radius
        color: Qt.alpha(card.ink, 0.07)
        border.width: 1
        border.color: card.ink

        // One text, so that all of it is marked and copied at once. What is wrong stands out.
        SelectableText {
            id: report

            function paragraph(line: string, index: int): string {
                const text = line.replace(/&/g, "&amp;").replace(/</g, "&lt;")
                if (index === 0)
                    return `<p style="margin:0 0 8px 0;font-size:${Math.round(16 * Theme.scale)}px;font-weight:700">${text}</p>`
                const isStep = line => /^[✓✗]/.test(line)
                const failed = line.startsWith("✗")
                const color = failed ? Theme.error : isStep(line) ? Theme.onSurface : Theme.onSurfaceVariant
                const top = isStep(line) && !isStep(card.diagnostics.report[index - 1]) ? 10 : 2
                return `<p style="margin:${top}px 0 2px 0;line-height:${19 * Theme.scale}px;color:${color};`
                    + `font-weight:${failed ? 700 : 400}">${text}</p>`
            }

            objectName: "advanced-network-diagnostic-report"
            x: 18
            y: 15
            width: parent.width - 36
            textFormat: TextEdit.RichText
            font: Theme.description
            text: Array.from(card.diagnostics.report).map(paragraph).join("")
            Accessible.name: Array.from(card.diagnostics.report).join("\n")
        }
    }

    TextButton {
        objectName: "advanced-export-diagnostic-logs"
        Layout.fillWidth: true
        text: qsTrId("exportLogs")
        icon.name: "save_as"
        fill: Theme.tile
        busy: card.diagnostics.exporting
        onClicked: card.diagnostics.exportLogs()
    }
}
