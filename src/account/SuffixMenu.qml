import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// The domain of an e-mail address, at the end of its field.
Pressable {
    id: control

    required property var suffixes
    required property string suffix

    signal chosen(suffix: string)

    implicitWidth: Math.max(130, Math.min(170, implicitContentWidth + leftPadding + rightPadding))
    implicitHeight: 48
    leftPadding: 14
    rightPadding: 10
    text: suffix
    onClicked: menu.open()

    PopupMenu {
        id: menu

        x: control.width - width
        options: control.suffixes.map(suffix => ({ text: suffix, value: suffix, name: "suffix-" + suffix }))
        value: control.suffix
        onChosen: suffix => control.chosen(suffix)
    }

    contentItem: RowLayout {
        spacing: 4

        AppText {
            Layout.fillWidth: true
            text: control.text
            font: Theme.textFont(14, 500)
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: 10
            maximumLineCount: 1
            Accessible.ignored: true
        }

        AppIcon { name: "expand_more" }
    }

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        color: Theme.tile
        radius: 11
    }
}
