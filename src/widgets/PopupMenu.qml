pragma ComponentBehavior: Bound

import QtQuick

// The menu of a button, which is its parent: things to do, or options of which one holds and has a tick.
OverlayPanel {
    id: root

    required property var options
    property var value

    signal chosen(value: var)

    y: (parent?.height ?? 0) + 6
    margins: 8
    padding: 6
    radius: Theme.panelRadius
    width: Math.min(Math.max(180, list.naturalWidth + 2 * padding), (window?.width ?? 0) - 16)
    modal: true
    dim: false
    focus: true
    onAboutToShow: list.currentIndex = Math.max(0, options.findIndex(option => option.value === value))

    // qmllint disable deferred-property-id
    contentItem: ScrollList {
        id: list

        property real naturalWidth: 0

        focus: true
        model: root.options
        delegate: MenuRow {
            required property var modelData
            required property int index

            width: ListView.view.width
            objectName: modelData.name ?? ""
            enabled: modelData.enabled ?? true
            text: modelData.text
            description: modelData.description ?? ""
            icon.name: modelData.icon ?? ""
            selected: root.value !== undefined && modelData.value === root.value
            focusPolicy: Qt.ClickFocus
            onImplicitWidthChanged: list.naturalWidth = Math.max(list.naturalWidth, implicitWidth)
            onClicked: {
                root.close()
                root.chosen(modelData.value)
            }
        }
    }
    // qmllint enable deferred-property-id
}
