import QtQuick
import QtQuick.Layouts
import Tarsil.App
import Tarsil.Widgets

// The frame around all pages: a side bar on a wide window, a menu at the lower edge of a narrow one.
FocusScope {
    id: root

    required property Navigation navigation
    // Who is signed in, above the pages of a wide window; a state of the whole program, above any page; and what concerns
    // the whole account, at the foot of the side bar.
    property alias header: header.sourceComponent
    property alias banner: banner.sourceComponent
    property Component foot

    // Short messages stand below the banner. They leave 56 free by themselves.
    readonly property int messageShift: banner.height > 0 ? banner.y + banner.height - 56 : 0

    readonly property bool compact: Window.width <= Theme.compactWidth
    readonly property int corner: compact ? 0 : 34
    readonly property var offered: navigation.entries
    readonly property bool hasMenu: offered.some(entry => entry.name !== "dashboard")

    // The page that is shown leaves what it has opened. Where there is nothing to leave, the window closes.
    function goBack() {
        if (!strip.goBack()) Window.window.close()
    }

    Keys.onPressed: event => {
        event.accepted = event.key === Qt.Key_Back || event.matches(StandardKey.Back)
        if (event.accepted) goBack()
    }
    Keys.onEscapePressed: event => event.accepted = strip.goBack()

    Rectangle {
        anchors.fill: parent
        color: Theme.panel
    }

    ShowHideTransition {
        id: side

        width: sideBar.implicitWidth
        height: parent.height
        shown: !root.compact

        Loader {
            id: sideBar

            anchors.fill: parent
            active: side.shown || side.share > 0
            // qmllint disable unqualified
            sourceComponent: SideBar {
                navigation: root.navigation
                foot: root.foot
            }
            // qmllint enable unqualified
        }
    }

    Item {
        x: root.compact ? 0 : side.width
        width: parent.width - x
        height: parent.height
        clip: true

        // Only its upper left corner lies inside.
        Rectangle {
            id: ground

            width: parent.width + root.corner
            height: parent.height + root.corner
            radius: root.corner
            color: Theme.page
        }

        ColumnLayout {
            anchors.fill: parent
            spacing: 0

            Loader {
                id: header

                Layout.fillWidth: true
                active: !root.compact
                visible: active
            }

            Loader {
                id: banner

                Layout.fillWidth: true
                Layout.preferredHeight: implicitHeight

                // Not on the page: its first control may end the connection.
                NextStop { next: root.compact ? menu : header }
            }

            PageStrip {
                id: strip

                Layout.fillWidth: true
                Layout.fillHeight: true
                focus: true
                navigation: root.navigation
                sliding: root.compact && root.navigation.animated
            }

            ShowHideTransition {
                id: menu

                Layout.fillWidth: true
                Layout.preferredHeight: shown ? bottomMenu.implicitHeight : 0
                // What a page has opened has the whole window.
                shown: root.compact && root.hasMenu && (strip.stack?.depth ?? 0) < 2

                // What scrolls away fades out above the menu.
                Rectangle {
                    y: -height
                    width: parent.width
                    height: 24
                    gradient: Gradient {
                        GradientStop { position: 0; color: Qt.alpha(Theme.page, 0) }
                        GradientStop { position: 1; color: Theme.page }
                    }
                }

                Loader {
                    id: bottomMenu

                    width: parent.width
                    active: root.compact || menu.share > 0
                    // qmllint disable unqualified
                    sourceComponent: BottomMenu { navigation: root.navigation }
                    // qmllint enable unqualified
                }
            }
        }

        Rectangle {
            y: -1
            width: ground.width
            height: ground.height + 1
            visible: !root.compact
            radius: ground.radius
            color: "transparent"
            border.width: 1
            border.color: Theme.line
        }
    }

    Connections {
        target: root.navigation

        // The keyboard goes on in the page.
        function onCurrentChanged() {
            strip.focus = true
        }
    }

    // So it does where the menu that had it has gone, as the window got wider or narrower.
    Connections {
        target: root.Window.window

        function onActiveFocusItemChanged() {
            if (root.Window.activeFocusItem === root) strip.focus = true
        }
    }

    TapHandler {
        acceptedButtons: Qt.BackButton
        onTapped: root.goBack()
    }
}
