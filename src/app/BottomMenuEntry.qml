import QtQuick
import Tarsil.Widgets

// A place in the bottom menu.
Pressable {
    id: control

    property bool selected: false
    property bool marked: false

    padding: 6
    role: Accessible.PageTab
    Accessible.selected: selected

    // qmllint disable deferred-property-id
    contentItem: Item {
        AppIcon {
            anchors.horizontalCenter: parent.horizontalCenter
            anchors.bottom: label.top
            name: control.icon.name
            dot: control.marked
            dotName: control.objectName + "-mark"
            size: 22
            color: control.selected ? Theme.primary : Theme.onSurfaceVariant
        }

        AppText {
            id: label

            x: 4
            width: parent.width - 8
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 4
            text: control.text
            font: Theme.textFont(11, control.selected ? 700 : 500)
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: 10
            horizontalAlignment: Text.AlignHCenter
            maximumLineCount: 1
            Accessible.ignored: true
        }
    }
    // qmllint enable deferred-property-id

    background: Item {
        ControlGround {
            anchors.fill: parent
            anchors.margins: 6
            control: control
            ink: Theme.onSurface
            ringInside: true
            radius: 18
            color: control.selected ? Theme.secondaryContainer : "transparent"
        }
    }
}
