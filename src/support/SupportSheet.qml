import QtQuick
import QtQuick.Layouts
import Tarsil.Support
import Tarsil.Widgets

// The chat with support, at the right edge of the window. It keeps its page while it is closed.
SheetDrawer {
    id: root

    required property SupportChatCache chat
    readonly property SupportChatController page: chat.page
    readonly property real room: parent?.width ?? 0
    readonly property real fullHeight: parent?.height ?? 0
    readonly property bool narrow: room < 700
    readonly property int inset: narrow ? 0 : fullHeight >= 700 ? 16 : 8

    edge: Qt.RightEdge
    interactive: false  // a page is marked and scrolled by dragging
    shade: 0.48
    width: room < 700 ? room : room < 1000 ? 0.9 * room : room < 1200 ? 0.88 * room
        : room < 1600 ? Math.min(1080, 0.84 * room) : Math.max(1100, Math.min(1240, 0.68 * room))
    height: fullHeight
    verticalPadding: inset
    topInset: inset
    bottomInset: inset
    onClosed: chat.onSheetClosed()
    Component.onCompleted: follow()

    function follow() {
        if (chat.open) open()
        else close()
    }

    Connections {
        target: root.chat

        function onChanged() {
            root.follow()
        }
    }

    background: Item {
        // Only its left corners are round: the others lie beyond the window's edge.
        Rectangle {
            width: parent.width + radius
            height: parent.height
            radius: root.narrow ? 0 : Theme.overlayRadius
            color: Theme.surface

            SoftShadow {
                anchors.fill: parent
                z: -1
                visible: !root.narrow
                radius: parent.radius
                elevation: 24
                opacity: 0.3
            }
        }
    }

    // qmllint disable deferred-property-id
    contentItem: FocusScope {
        objectName: "customer-service-sheet"
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: qsTrId("onlineSupport")

        // The chat's page keeps the key to itself otherwise.
        Shortcut {
            sequence: "Esc"
            enabled: root.opened
            onActivated: root.close()
        }

        ColumnLayout {
            anchors.fill: parent
            spacing: 0

            RowLayout {
                Layout.preferredHeight: 63
                Layout.leftMargin: 12
                Layout.rightMargin: 12
                spacing: Theme.gap

                IconButton {
                    objectName: "customer-service-close"
                    focus: true
                    size: 48
                    icon.name: "arrow_back"
                    text: qsTrId("closeAction")
                    ink: Theme.onSurface
                    onClicked: root.close()
                }

                AppText {
                    Layout.fillWidth: true
                    text: qsTrId("onlineSupport")
                    font: Theme.textFont(20, 700)
                    maximumLineCount: 1
                    Accessible.role: Accessible.Heading
                }
            }

            Divider {}

            SupportSlowBanner {
                Layout.fillWidth: true
                visible: root.page !== null && root.page.slow && !root.page.failed
                chat: root.chat
            }

            Item {
                Layout.fillWidth: true
                Layout.fillHeight: true

                // The page's corner stays inside the round one of the sheet.
                Loader {
                    id: view

                    readonly property SupportChatController page: root.page

                    function showPage() {
                        source = ""
                        if (page) setSource("SupportChatView.qml", { page: page })
                    }

                    anchors.fill: parent
                    anchors.leftMargin: root.narrow ? 0 : 9
                    anchors.bottomMargin: anchors.leftMargin
                    visible: root.page !== null && root.page.loaded
                    onPageChanged: showPage()
                    onVisibleChanged: if (visible) item?.forceActiveFocus()
                }

                SupportLoadingCover {
                    anchors.fill: parent
                    visible: root.page !== null && !root.page.loaded && !root.page.failed
                    progress: root.page?.progress ?? 0
                }

                SupportPlaceholder {
                    anchors.fill: parent
                    visible: !root.chat.available || (root.page !== null && root.page.failed)
                    chat: root.chat
                }
            }
        }
    }
    // qmllint enable deferred-property-id
}
