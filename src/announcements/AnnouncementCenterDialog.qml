pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Announcements
import Tarsil.Widgets

// What the operator has announced, one at a time.
AppDialogFrame {
    id: root

    required property AnnouncementCenter center
    readonly property bool compact: width < 600 || height < 560 || Theme.scale > 1.2

    objectName: "xboard-announcement-dialog"
    title: center.title
    spoken: center.beginning || qsTrId("announcementCenter")
    width: Math.min(900, (window?.width ?? 0) - 24)
    height: Math.min(720, (window?.height ?? 0) - 24)
    padding: compact ? 18 : 28
    bottomPadding: padding
    radius: compact ? 24 : Theme.overlayRadius
    scroller: scroll
    blurred: false
    shade: 0.48

    view: ColumnLayout {
        spacing: 0

        Connections {
            target: root.center

            function onChanged() {
                scroll.contentY = 0
                change.restart()
                Speech.say(root.center.title + "\n" + root.center.beginning)
            }
        }

        NumberAnimation {
            id: change

            targets: [headline, content]
            property: "opacity"
            from: 0
            to: 1
            duration: 180
        }

        RowLayout {
            spacing: root.compact ? 12 : 16

            SettingsIconBadge {
                Layout.alignment: Qt.AlignTop
                icon: "notifications"
                accent: Theme.primary
                size: root.compact ? 44 : 56
            }

            ColumnLayout {
                spacing: 3

                AppText {
                    Layout.fillWidth: true
                    text: qsTrId("announcementCenter")
                    font: Theme.textFont(13, 600)
                    color: Theme.primary
                }

                AppText {
                    id: headline

                    objectName: "announcement-title"
                    Layout.fillWidth: true
                    text: root.center.title
                    font: Theme.textFont(root.compact ? 18 : 24, 700)
                    maximumLineCount: root.compact ? 4 : 2
                }
            }

            OutlinedButton {
                objectName: "announcement-close-button"
                Layout.alignment: Qt.AlignTop
                visible: !root.compact
                horizontalPadding: 16
                text: qsTrId("closeAction")
                icon.name: "close"
                onClicked: root.close()
            }

            IconButton {
                objectName: "announcement-close-button"
                Layout.alignment: Qt.AlignTop
                Layout.margins: -4
                visible: root.compact
                icon.name: "close"
                text: qsTrId("closeAction")
                onClicked: root.close()
            }
        }

        RowLayout {
            Layout.topMargin: root.compact ? 12 : 18
            Layout.bottomMargin: root.compact ? 10 : 14
            spacing: 6

            AppIcon {
                name: "schedule"
                size: 16
            }

            AppText {
                Layout.fillWidth: true
                text: root.center.time
                font: Theme.description
                color: Theme.onSurfaceVariant
            }

            AppText {
                id: place

                objectName: "announcement-position"
                text: qsTrId("announcementPosition").arg(root.center.index + 1).arg(root.center.count)
                font: Theme.textFont(13, 600)
                color: Theme.onSurfaceVariant
            }
        }

        Divider {}

        Item {
            Layout.fillWidth: true
            Layout.fillHeight: true

            ScrollArea {
                id: scroll

                anchors.fill: parent
                anchors.rightMargin: root.compact ? -14 : -20
                clip: true
                contentHeight: content.height + 36

                Column {
                    id: content

                    y: 18
                    width: parent.width + scroll.anchors.rightMargin
                    spacing: 18

                    RemotePicture {
                        id: picture

                        anchors.horizontalCenter: parent.horizontalCenter
                        address: root.center.picture
                        room: Math.min(content.width, 240 * implicitWidth / Math.max(1, implicitHeight))
                        layer.enabled: true
                        layer.effect: RoundCorners {}
                    }

                    // Long lines are hard to follow.
                    HtmlView {
                        objectName: "announcement-content"
                        width: Math.min(parent.width, 720)
                        size: root.compact ? 15 : 17
                        html: root.center.content
                        base: root.center.base
                        onLinkChosen: address => root.center.openLink(address)
                    }
                }
            }

            EdgeFades {
                target: scroll
                ground: Theme.overlay
                barRoom: -scroll.anchors.rightMargin
            }
        }

        LabelledCheckbox {
            objectName: "announcement-suppress-today"
            Layout.fillWidth: true
            Layout.leftMargin: -4
            Layout.topMargin: 8
            text: qsTrId("doNotRemindToday")
            value: root.center.silent
            onToggled: value => root.center.setSilent(value)
        }

        RowLayout {
            Layout.topMargin: root.compact ? 8 : 12
            spacing: Theme.gap

            OutlinedButton {
                objectName: "announcement-previous-button"
                horizontalPadding: root.compact ? 14 : 20
                text: qsTrId("previousAnnouncement")
                Accessible.name: `${text}, ${place.text}`  // tells where a press has led
                icon.name: "chevron_left"
                enabled: root.center.index > 0 || KeyboardUse.current && activeFocus
                steps: true
                onClicked: root.center.step(-1)
            }

            Item {
                Layout.fillWidth: true
                implicitHeight: 8

                // Three dots or five; more of them move along.
                ListView {
                    readonly property int places: Math.min(root.compact ? 3 : 5, count)

                    anchors.centerIn: parent
                    width: 14 * places + 8
                    height: parent.height
                    clip: true
                    interactive: false
                    orientation: ListView.Horizontal
                    spacing: 6
                    model: root.center.count
                    highlightFollowsCurrentItem: false
                    contentX: 14 * Math.max(0, Math.min(root.center.index - (places - 1) / 2, count - places))
                    Accessible.ignored: true

                    Behavior on contentX { NumberAnimation { duration: 180 } }

                    delegate: Rectangle {
                        required property int index

                        width: index === root.center.index ? 22 : 8
                        height: 8
                        radius: 4
                        color: index === root.center.index ? Theme.primary : Theme.outlineVariant

                        Behavior on width { NumberAnimation { duration: 180 } }
                    }
                }
            }

            TonalButton {
                objectName: "announcement-next-button"
                horizontalPadding: root.compact ? 14 : 20
                text: qsTrId("nextAnnouncement")
                Accessible.name: `${text}, ${place.text}`
                icon.name: "chevron_right"
                iconLast: true
                enabled: root.center.index < root.center.count - 1 || KeyboardUse.current && activeFocus
                steps: true
                onClicked: root.center.step(1)
            }
        }
    }
}
