import QtQuick
import QtQuick.Layouts
import Tarsil.Update
import Tarsil.Widgets

// A newer version exists: what is new in it, and whether to take it.
AppDialogFrame {
    id: root

    required property AppUpdateController check
    property string headline
    required property string currentVersion
    required property string newVersion
    property string notes
    required property url base

    readonly property bool compact: width < 480 || height < 540

    objectName: "app-update-dialog"
    title: headline || qsTrId("discoverNewVersion")
    spoken: qsTrId("appUpdateVersionSummary").arg("v" + currentVersion).arg("v" + newVersion)
    width: Math.min(620, (window?.width ?? 0) - 24)
    height: Math.min(680, (window?.height ?? 0) - 24)
    scroller: scroll
    padding: compact ? 18 : 28
    bottomPadding: padding
    radius: compact ? 24 : 32

    view: ColumnLayout {
        spacing: 0

        RowLayout {
            spacing: root.compact ? 12 : 16

            Rectangle {
                Layout.alignment: Qt.AlignTop
                implicitWidth: root.compact ? 48 : 58
                implicitHeight: implicitWidth
                radius: 0.3 * width
                color: Theme.faint(Theme.primary)

                AppIcon {
                    anchors.centerIn: parent
                    name: "system_update"
                    size: root.compact ? 28 : 34
                    color: Theme.primary
                }
            }

            ColumnLayout {
                spacing: 4

                AppText {
                    objectName: "app-update-title"
                    Layout.fillWidth: true
                    text: root.title
                    font: Theme.textFont(root.compact ? 19 : 22, 900)
                }

                AppText {
                    Layout.fillWidth: true
                    text: root.spoken
                    font: Theme.textFont(14, 500)
                    color: Theme.onSurfaceVariant
                }
            }

            IconButton {
                objectName: "app-update-close"
                Layout.alignment: Qt.AlignTop
                icon.name: "close"
                text: qsTrId("appUpdateLater")
                fill: Theme.tile
                onClicked: root.answer("later")
            }
        }

        Divider {
            Layout.fillWidth: true
            Layout.topMargin: root.compact ? 14 : 22
        }

        Item {
            Layout.fillWidth: true
            Layout.fillHeight: true

            ScrollArea {
                id: scroll

                objectName: "app-update-html-scroll"
                anchors.fill: parent
                clip: true
                contentHeight: text.height + 32

                HtmlView {
                    id: text

                    y: 16
                    width: parent.width
                    html: root.notes || `<p>${qsTrId("appUpdateAvailable").arg("v" + root.newVersion)}</p>`
                    base: root.base
                    size: root.compact ? 15 : 17
                    ink: Theme.onSurfaceVariant
                    onLinkChosen: address => root.check.openLink(address)
                }
            }

            EdgeFades {
                target: scroll
                ground: Theme.overlay
            }
        }

        Divider { Layout.fillWidth: true }

        WrapRow {
            Layout.fillWidth: true
            Layout.topMargin: root.compact ? 14 : 22
            toRight: true
            spacing: 10

            TextButton {
                objectName: "app-update-ignore"
                text: qsTrId("appUpdateIgnoreVersion")
                onClicked: root.answer("ignoreVersion")
            }

            OutlinedButton {
                objectName: "app-update-later"
                text: qsTrId("appUpdateLater")
                onClicked: root.answer("later")
            }

            FilledButton {
                objectName: "app-update-confirm"
                text: qsTrId("appUpdateDownload")
                icon.name: "download"
                onClicked: root.answer("update")
            }
        }
    }
}
