import QtQuick
import QtQuick.Layouts
import Tarsil.Tools
import Tarsil.Widgets

// One service: whether it works by this node, and its own test.
Rectangle {
    id: root

    required property string platform
    required property string name
    required property string text
    // "unlocked", "reachable", "restricted" or "failed"; empty while nothing is known.
    required property string status
    required property bool testing
    readonly property bool good: status === "unlocked" || status === "reachable"

    signal retested

    objectName: "streaming-" + platform
    implicitHeight: Math.max(68, texts.implicitHeight + 16)
    Layout.fillWidth: true
    radius: 18
    color: Theme.overlayTile
    Accessible.role: Accessible.Grouping
    Accessible.name: name + ", " + text

    RowLayout {
        anchors.fill: parent
        anchors.leftMargin: 8
        anchors.rightMargin: 12
        spacing: Theme.rowGap

        ServiceLogo {
            brand: ({ youtubePremium: "youtube", chatGpt: "openAi" })[root.platform] ?? root.platform
        }

        ColumnLayout {
            id: texts

            Layout.leftMargin: 2
            spacing: 2

            AppText {
                Layout.fillWidth: true
                text: root.name
                font: Theme.rowTitle
                Accessible.ignored: true
            }

            AppText {
                objectName: "streaming-status-" + root.platform
                Layout.fillWidth: true
                text: root.text
                font: Theme.description
                color: Theme.onSurfaceVariant
                Accessible.ignored: true
            }
        }

        AppText {
            visible: root.good
            text: "✅"
            font.pixelSize: 19
            Accessible.ignored: true
        }

        AppIcon {
            visible: root.status !== "" && !root.good
            name: root.status === "restricted" ? "block" : "error"
            size: 22
            color: Theme.error
        }

        IconButton {
            objectName: "streaming-retest-" + root.platform
            icon.name: "refresh"
            text: qsTrId("retry")
            Accessible.name: `${text} ${root.name}`
            busy: root.testing
            onBusyChanged: if (!busy && activeFocus) Speech.say(root.text)
            onClicked: root.retested()
        }
    }
}
