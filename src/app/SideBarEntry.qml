import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// A page in the side bar.
Pressable {
    id: control

    property bool selected: false
    property bool marked: false

    Layout.fillWidth: true
    implicitHeight: 42
    leftPadding: 13
    rightPadding: 10
    role: Accessible.PageTab
    Accessible.selected: selected

    contentItem: RowLayout {
        spacing: 14

        AppIcon {
            name: control.icon.name
            dot: control.marked
            dotName: control.objectName + "-mark"
            color: control.selected ? Theme.primary : Theme.onSurfaceVariant
        }

        AppText {
            Layout.fillWidth: true
            text: control.text
            // The side bar keeps its width.
            font: Theme.steadyFont(14, control.selected ? 700 : 500)
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: 12
            wrapMode: Text.NoWrap
            Accessible.ignored: true
        }
    }

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        color: control.selected ? Theme.secondaryContainer : "transparent"
    }
}
