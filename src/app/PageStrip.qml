pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Tarsil.App
import Tarsil.Widgets

// All pages in one place, one of them shown. Each is made at its first visit and keeps its state, also that of the pages
// that it has opened; the dashboard alone is made anew each time.
FocusScope {
    id: root

    required property Navigation navigation
    // Whether a page slides in, or is there at once.
    property bool sliding: false
    // The shown page, and those that it has opened above itself.
    property PageStack stack: null
    // The first page comes a moment after all that stands around it, or both would hold the window up for too long.
    property bool begun: false

    clip: true

    Timer {
        interval: 1
        running: true
        onTriggered: root.begun = true
    }

    // Leaves what the shown page has opened, if anything.
    function goBack(): bool {
        return stack?.back() ?? false
    }

    // From the page itself, Tab would go to the window's first control.
    Keys.onTabPressed: Window.activeFocusItem.nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)

    Connections {
        target: root.navigation

        function onOutdated() {
            places.model = []
            places.model = root.navigation.pages
        }
    }

    Repeater {
        id: places

        model: root.navigation.pages

        PageStack {
            id: place

            required property var modelData
            readonly property bool current: modelData.name === root.navigation.current
            // One that was replaced has no parent, and lasts until the next event.
            readonly property bool wanted: current && root.begun && parent !== null
            // From 0 (away) to 1.
            property real share: current ? 1 : 0

            width: root.width
            height: root.height
            x: (current ? 30 : -30) * (1 - share)
            opacity: share
            visible: share > 0
            enabled: current
            focus: current
            requests: modelData.requests
            // Heard when the keyboard comes to another page.
            Accessible.name: {
                const entry = root.navigation.entries.find(entry => entry.name === modelData.name)
                return entry ? qsTrId(entry.text) : ""
            }
            // Tab leaves a page at its end, where nobody wants to begin the next time.
            onCurrentChanged: if (!current && depth > 0 && KeyboardUse.current) KeyboardUse.rewind(currentItem)
            onWantedChanged: if (wanted && depth === 0) push(modelData.view, modelData.properties, T.StackView.Immediate)
            onShareChanged: if (share === 0 && !modelData.kept) clear(T.StackView.Immediate)

            Behavior on share {
                enabled: root.sliding

                NumberAnimation { duration: Theme.moveTime; easing.type: Easing.OutCubic }
            }

            Binding {
                target: root
                property: "stack"
                value: place
                when: place.current
                restoreMode: Binding.RestoreNone
            }
        }
    }
}
