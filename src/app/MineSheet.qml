pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// The pages that the bottom menu has no place for.
BottomSheet {
    id: root

    required property var entries
    required property string current
    required property var marked

    signal chosen(name: string)

    function choose(name: string) {
        close()
        chosen(name)
    }

    title: qsTrId("mine")
    height: Math.min(560, Math.max(400, 0.62 * (parent?.height ?? 0)))

    RowLayout {
        objectName: "tarsil-mobile-mine-sheet"

        AppText {
            Layout.fillWidth: true
            text: root.title
            font: Theme.panelTitle
        }

        IconButton {
            objectName: "tarsil-mobile-mine-close"
            icon.name: "close"
            text: qsTrId("closeAction")
            onClicked: root.close()
        }
    }

    Grid {
        objectName: "tarsil-mobile-mine-grid"
        Layout.topMargin: Theme.rowGap
        columns: 3
        spacing: Theme.rowGap

        Repeater {
            model: root.entries

            MineTile {
                required property var modelData

                width: (root.width - 32 - 2 * Theme.rowGap) / 3
                objectName: "tarsil-mobile-mine-" + modelData.name
                text: qsTrId(modelData.text)
                icon.name: modelData.icon
                selected: modelData.name === root.current
                marked: root.marked.includes(modelData.name)
                Accessible.description: marked ? qsTrId(modelData.news) : ""
                onClicked: root.choose(modelData.name)
            }
        }
    }
}
