import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tarsil.Widgets

// One of several things to choose from, with a check mark before the one that holds.
T.AbstractButton {
    id: control

    property bool selected: false

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Math.max(72, implicitContentHeight + topPadding + bottomPadding)
    padding: Theme.gap
    Layout.fillWidth: true
    Accessible.role: Accessible.RadioButton
    Accessible.checked: selected

    contentItem: RowLayout {
        spacing: 16

        Item {
            implicitWidth: 36
            implicitHeight: 24

            AppIcon {
                anchors.centerIn: parent
                visible: control.selected
                name: "check"
                size: 24
                color: Theme.primary
            }
        }

        AppText {
            Layout.fillWidth: true
            text: control.text
            font: Theme.textFont(14, control.selected ? 600 : 500)
            color: control.selected ? Theme.primary : Theme.onSurface
        }
    }

    background: ControlGround {
        control: control
        ink: Theme.onSurface
    }
}
