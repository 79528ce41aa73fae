import QtQuick
import QtQuick.Controls
import QtQuick.Layouts
import Tarsil.Widgets

// Tells why the program didn't start, and lets the user copy it for support. There is no way on from here.
Rectangle {
    id: root

    required property var failure
    property string notice

    function copyDetails() {
        clipboard.text = root.failure.report()
        clipboard.selectAll()
        clipboard.copy()
        root.notice = clipboard.canPaste ? "错误详情已复制" : "复制失败，请手动选择并复制下方错误详情。"
        forget.interval = clipboard.canPaste ? 2000 : 4000
        forget.restart()
    }

    anchors.fill: parent
    color: Theme.page

    TextEdit { id: clipboard; visible: false }

    Timer { id: forget; onTriggered: root.notice = "" }

    ColumnLayout {
        anchors.fill: parent
        spacing: 0

        AppText {
            Layout.fillWidth: true
            Layout.margins: 20
            text: "启动失败"
            font: Theme.titleLarge
        }

        ScrollView {
            id: scroll

            Layout.fillWidth: true
            Layout.fillHeight: true
            contentWidth: availableWidth

            ColumnLayout {
                width: scroll.availableWidth - 40
                x: 20
                spacing: Theme.rowGap

                RowLayout {
                    spacing: 12

                    AppIcon {
                        Layout.alignment: Qt.AlignTop
                        name: "warning"
                        size: 32
                        color: Theme.error
                    }

                    AppText {
                        objectName: "startup-failure-headline"
                        Layout.fillWidth: true
                        font: Theme.textFont(16, 700)
                        text: root.failure.isStorageFailure
                            ? "本地配置无法读取或保存。请完全退出其他塔希客户端，检查磁盘剩余空间和配置文件的读写权限后重试。"
                            : "应用启动时遇到问题。请完全退出客户端后重试；仍无法启动时，请复制错误详情发送给客服。"
                    }
                }

                AppText {
                    Layout.fillWidth: true
                    visible: root.failure.isStorageFailure
                    text: "本次启动已停止，以免在配置无法安全读写时覆盖原文件。请复制详情发送给客服协助排查。"
                }

                Heading { text: "错误详情" }

                Block {
                    objectName: "startup-failure-details"
                    text: root.failure.details
                }

                Heading { text: "调用信息" }

                Block {
                    text: root.failure.causes.join("\n")
                    font.family: "monospace"
                    font.pixelSize: 12
                }
            }
        }

        RowLayout {
            Layout.margins: 20
            spacing: Theme.rowGap

            AppText {
                Layout.fillWidth: true
                objectName: "startup-failure-notice"
                text: root.notice
                horizontalAlignment: Text.AlignRight
            }

            FilledButton {
                objectName: "copy-failure"
                text: "复制详情"
                icon.name: "content_copy"
                onClicked: root.copyDetails()
            }
        }
    }

    component Heading: AppText {
        Layout.topMargin: Theme.gap
        font: Theme.textFont(15, 700)
    }

    component Block: TextArea {
        Layout.fillWidth: true
        readOnly: true
        selectByMouse: true
        textFormat: TextEdit.PlainText
        wrapMode: TextEdit.Wrap
        padding: 14
        color: Theme.onSurface
        font.pixelSize: 14
        background: Rectangle {
            radius: Theme.radius
            color: Theme.tile
            border.color: Theme.line
        }
    }
}
