import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// Tells why the program didn't start, and lets the user copy it for support. There is no way on from here.
Rectangle {
    id: root

    required property var failure

    function copyDetails() {
        const copied = root.failure.copyReport()
        notice.text = copied ? qsTrId("错误详情已复制") : qsTrId("复制失败，请手动选择并复制下方错误详情。")
        forget.interval = copied ? 2000 : 4000
        forget.restart()
    }

    anchors.fill: parent
    color: Theme.page

    Timer {
        id: forget

        onTriggered: notice.text = ""
    }

    ColumnLayout {
        anchors.fill: parent
        anchors.margins: 20
        spacing: 20

        AppText {
            Layout.fillWidth: true
            text: qsTrId("启动失败")
            font: Theme.titleLarge
        }

        ScrollColumn {
            Layout.fillWidth: true
            Layout.leftMargin: -margin
            Layout.rightMargin: -margin
            margin: 14  // the scroll bar's
            Layout.fillHeight: true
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
                        ? qsTrId("本地配置无法读取或保存。请完全退出其他塔希客户端，检查磁盘剩余空间和配置文件的读写权限后重试。")
                        : qsTrId("应用启动时遇到问题。请完全退出客户端后重试；仍无法启动时，请复制错误详情发送给客服。")
                }
            }

            AppText {
                Layout.fillWidth: true
                visible: root.failure.isStorageFailure
                text: qsTrId("本次启动已停止，以免在配置无法安全读写时覆盖原文件。请复制详情发送给客服协助排查。")
            }

            Heading { text: qsTrId("错误详情") }

            OutlinedSettingsCard {
                SelectableText {
                    objectName: "startup-failure-details"
                    Layout.fillWidth: true
                    text: root.failure.details
                }
            }

            Heading { text: qsTrId("调用信息") }

            OutlinedSettingsCard {
                SelectableText {
                    Layout.fillWidth: true
                    text: root.failure.causes.join("\n")
                    font: Theme.codeFont(12)
                }
            }
        }

        RowLayout {
            spacing: Theme.rowGap

            AppText {
                id: notice

                objectName: "startup-failure-notice"
                Layout.fillWidth: true
                horizontalAlignment: Text.AlignRight
            }

            FilledButton {
                objectName: "copy-failure"
                text: qsTrId("复制详情")
                icon.name: "content_copy"
                onClicked: root.copyDetails()
            }
        }
    }

    component Heading: AppText {
        Layout.topMargin: Theme.gap
        font: Theme.textFont(15, 700)
    }
}
