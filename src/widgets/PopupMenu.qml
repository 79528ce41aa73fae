pragma ComponentBehavior: Bound

import QtQuick
import Tarsil.Widgets

// The menu of a button, which is its parent: things to do, or options of which one holds and has a tick. Thousands come
// as NamedRows with the role `text`, whose names are the values. Who types the beginning of a text comes to it.
OverlayPanel {
    id: root

    required property var options  // null for a moment where NamedRows give way to others
    property var value
    readonly property int currentIndex: options instanceof NamedRows ? options.indexOf(value)
        : options?.findIndex(option => option.value === value) ?? -1
    // Letters that follow each other without a pause belong together.
    property string typed
    readonly property Timer pause: Timer {
        interval: 1000
        onTriggered: root.typed = ""
    }

    signal chosen(value: var)

    function textAt(index: int): string {
        return options instanceof NamedRows ? options.textAt(index) : options?.[index]?.text ?? ""
    }

    function search(event: KeyEvent) {
        const words = (typed + event.text).toLowerCase()
        let row = 0
        while (row < list.count && !textAt(row).toLowerCase().startsWith(words)) ++row
        event.accepted = row < list.count
        if (!event.accepted) return
        open()
        typed = words
        pause.restart()
        list.currentIndex = row
    }

    y: (parent?.height ?? 0) + 6
    margins: 8
    padding: 6
    radius: Theme.panelRadius
    width: Math.min(Math.max(180, list.naturalWidth + 2 * padding), (window?.width ?? 0) - 16)
    modal: true
    dim: false
    focus: true
    onAboutToShow: list.currentIndex = Math.max(0, currentIndex)
    onClosed: typed = ""

    // qmllint disable deferred-property-id
    contentItem: ScrollList {
        id: list

        property real naturalWidth: 0

        focus: true
        model: root.options
        Keys.onPressed: event => {
            if (!event.accepted && event.text > " ") root.search(event)
        }

        delegate: MenuRow {
            required property int index
            readonly property var option: root.options?.[index] ?? {}

            width: ListView.view.width
            objectName: option.name ?? ""
            enabled: option.enabled ?? true
            highlighted: !enabled && ListView.isCurrentItem && KeyboardUse.current  // has no ring
            text: root.textAt(index)
            description: option.description ?? ""
            icon.name: option.icon ?? ""
            selected: root.currentIndex === index
            focusPolicy: Qt.ClickFocus
            onImplicitWidthChanged: if (list) list.naturalWidth = Math.max(list.naturalWidth, implicitWidth)
            onClicked: {
                const rows = root.options as NamedRows
                const value = rows ? rows.nameAt(index) : option.value
                root.close()
                root.chosen(value)
            }
            // A blank may stand within a text.
            Keys.onSpacePressed: event => {
                event.accepted = false
                if (root.typed) root.search(event)
            }
        }
    }
    // qmllint enable deferred-property-id
}
