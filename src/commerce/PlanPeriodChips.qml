pragma ComponentBehavior: Bound

import QtQuick
import Tarsil.Widgets

// A plan's periods in one line, which scrolls where they don't fit.
Flickable {
    id: root

    required property string plan
    required property var periods
    required property string period
    readonly property Item focusItem: Window.activeFocusItem

    signal chosen(period: string)

    component Fade: Rectangle {
        width: 36
        height: root.height
        gradient: Gradient {
            orientation: Gradient.Horizontal
            GradientStop { position: 0; color: Qt.alpha(Theme.panel, 0) }
            GradientStop { position: 1; color: Theme.panel }
        }
    }

    implicitHeight: chips.height + 8
    contentWidth: Math.max(width, chips.width + 8)
    clip: contentWidth > width
    boundsBehavior: Flickable.StopAtBounds
    onFocusItemChanged: {
        if (focusItem?.parent !== chips) return
        const left = focusItem.x - 36, right = focusItem.x + focusItem.width + 44
        contentX = Math.max(0, Math.min(contentWidth - width, Math.min(left, Math.max(contentX, right - width))))
    }

    ChoiceChips {
        id: chips

        x: Math.max(4, (root.width - width) / 2)
        y: 4
        spacing: 6
        options: root.periods
        value: root.period
        about: root.plan
        onChosen: value => root.chosen(value)
    }

    Fade {
        x: root.contentX
        visible: root.contentWidth > root.width && !root.atXBeginning
        rotation: 180
    }

    Fade {
        x: root.contentX + root.width - width
        visible: root.contentWidth > root.width && !root.atXEnd
    }
}
