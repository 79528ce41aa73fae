pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.App
import Tarsil.Widgets

// The pages beside each other on a wide window: all at once, between the brand and what concerns the whole account.
Item {
    id: root

    required property Navigation navigation
    property alias foot: foot.sourceComponent

    readonly property var offered: navigation.entries
    readonly property var hidden: offered.filter(entry => entry.description)
    readonly property var entries: {
        const shown = offered.filter(entry => !entry.description)
        return hidden.length ? [...shown, { name: "more", icon: "more_horiz", text: "more" }] : shown
    }
    readonly property string selected: hidden.some(entry => entry.name === navigation.current) ? "more" : navigation.current

    implicitWidth: 222

    OptionGroup {
        id: choices

        options: root.entries.map(entry => ({ value: entry.name }))
        value: root.selected
        items: buttons
    }

    BrandMark {
        id: brand

        x: 18
        y: 30
        width: parent.width - 2 * x
    }

    ScrollColumn {
        id: list

        anchors.top: brand.bottom
        anchors.bottom: foot.top
        anchors.topMargin: 6
        anchors.bottomMargin: 8
        width: parent.width
        margin: 6

        ColumnLayout {
            spacing: 2
            Keys.onPressed: event => choices.move(event)

            Repeater {
                id: buttons

                model: root.entries

                SideBarEntry {
                    id: button

                    required property var modelData
                    required property int index

                    Layout.leftMargin: 8
                    Layout.rightMargin: 8
                    objectName: "side-bar-" + modelData.name
                    text: qsTrId(modelData.text)
                    icon.name: modelData.icon
                    selected: modelData.name === root.selected
                    marked: root.navigation.marked.includes(modelData.name)
                    Accessible.description: marked ? qsTrId(modelData.news) : ""
                    focusPolicy: index === choices.current ? Qt.StrongFocus : Qt.ClickFocus
                    onActiveFocusChanged: choices.follow(index, activeFocus)
                    onClicked: {
                        if (modelData.name === "more") more.openBeside(button)
                        else root.navigation.open(modelData.name)
                    }
                }
            }
        }
    }

    PopupMenu {
        id: more

        function openBeside(entry: Item) {
            parent = entry
            open()
        }

        x: (parent?.width ?? 0) + 12
        y: (parent?.height ?? 0) - height
        options: root.hidden.map(entry => ({
            value: entry.name,
            name: "more-" + entry.name,
            icon: entry.icon,
            text: qsTrId(entry.text),
            description: qsTrId(entry.description)
        }))
        value: root.navigation.current
        onChosen: name => root.navigation.open(name)
    }

    EdgeFades {
        target: list
        ground: Theme.panel
    }

    Loader {
        id: foot

        anchors.bottom: parent.bottom
        anchors.bottomMargin: item ? 14 : 0
        x: 14
        width: parent.width - 28
    }
}
