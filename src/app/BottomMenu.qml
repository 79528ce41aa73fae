pragma ComponentBehavior: Bound

import QtQuick
import Tarsil.App
import Tarsil.Widgets

// The places of a narrow window: two pages, and a sheet with all others.
Item {
    id: root

    required property Navigation navigation

    readonly property var offered: navigation.entries
    readonly property var others: offered.filter(entry => !["profiles", "dashboard"].includes(entry.name))
    readonly property var places: {
        const places = []
        if (offered.some(entry => entry.name === "profiles")) places.push({ name: "profiles", text: "purchasePlan", icon: "shopping_cart" })
        places.push({ name: "dashboard", text: "acceleratorHome", icon: "home" })
        if (others.length) places.push({ name: "mine", text: "mine", icon: "grid_view" })
        return places
    }
    readonly property string selected: sheet.opened || others.some(entry => entry.name === navigation.current)
        ? "mine" : navigation.current

    objectName: "tarsil-mobile-floating-menu-viewport"
    implicitHeight: bar.height + 18
    onVisibleChanged: if (!visible) sheet.close()
    Keys.onPressed: event => choices.move(event)

    OptionGroup {
        id: choices

        options: root.places.map(place => ({ value: place.name }))
        value: root.selected
        items: buttons
    }

    MineSheet {
        id: sheet

        entries: root.others
        current: root.navigation.current
        marked: root.navigation.marked
        onChosen: name => root.navigation.open(name)
    }

    Rectangle {
        id: bar

        readonly property real place: Math.max(72, Math.min(126, (root.width - 32) / 3))

        objectName: "tarsil-mobile-floating-menu"
        anchors.horizontalCenter: parent.horizontalCenter
        y: 8
        width: root.places.length * place
        height: 60 * Math.max(1, Theme.scaleByAppTextScale(1))
        radius: Theme.groupRadius
        color: Theme.overlay
        border.width: Theme.dark ? 1 : 0
        border.color: Theme.overlayLine

        SoftShadow {
            anchors.fill: parent
            z: -1
            radius: Theme.groupRadius
            elevation: 8
            opacity: Theme.shadowOpacity
        }

        Row {
            objectName: "tarsil-mobile-business-menu"

            Repeater {
                id: buttons

                model: root.places

                BottomMenuEntry {
                    required property var modelData
                    required property int index

                    width: bar.place
                    height: bar.height
                    objectName: "bottom-menu-" + modelData.name
                    text: qsTrId(modelData.text)
                    icon.name: modelData.icon
                    selected: modelData.name === root.selected
                    marked: modelData.name === "mine" && root.others.some(entry => root.navigation.marked.includes(entry.name))
                    focusPolicy: index === choices.current ? Qt.StrongFocus : Qt.ClickFocus
                    onActiveFocusChanged: choices.follow(index, activeFocus)
                    onClicked: {
                        if (modelData.name === "mine") sheet.open()
                        else root.navigation.open(modelData.name)
                    }
                }
            }
        }
    }
}
