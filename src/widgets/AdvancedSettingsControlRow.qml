import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// A setting in a panel: an icon, a title above a description, and its switch or buttons at the end of the line. Where the
// texts would get too little room, these move to a line of their own.
Item {
    id: root

    default property alias controls: tail.data
    property string icon
    property color accent: Theme.primary
    property int badgeSize: 44
    property string title
    property string description
    property font titleFont: Theme.rowTitle
    property real narrowWidth: textLeft + tail.implicitWidth + Theme.rowGap + 110 * Theme.scale

    readonly property real textLeft: icon ? badgeSize + Theme.rowGap : 0
    readonly property real tailRoom: tail.implicitWidth ? tail.implicitWidth + Theme.rowGap : 0
    readonly property bool isStacked: tailRoom > 0 && width < narrowWidth
    readonly property real textWidth: width - textLeft - (isStacked ? 0 : tailRoom)
    readonly property real lineHeight: Math.max(icon ? badgeSize : 0, texts.height, isStacked ? 0 : tail.height)

    implicitWidth: textLeft + Math.max(titleText.implicitWidth, descriptionText.implicitWidth) + tailRoom
    implicitHeight: lineHeight + (isStacked ? 10 + tail.height : 0)
    Layout.fillWidth: true

    Item {
        anchors.verticalCenter: parent.verticalCenter
        width: root.width
        height: root.implicitHeight

        SettingsIconBadge {
            y: (root.lineHeight - height) / 2
            visible: root.icon !== ""
            icon: root.icon
            accent: root.accent
            size: root.badgeSize
        }

        Column {
            id: texts

            x: root.textLeft
            y: (root.lineHeight - height) / 2
            spacing: 2

            AppText {
                id: titleText

                width: root.textWidth
                text: root.title
                font: root.titleFont
            }

            AppText {
                id: descriptionText

                width: root.textWidth
                visible: text !== ""
                text: root.description
                font: Theme.description
                color: Theme.onSurfaceVariant
                lineHeight: lineCount > 1 ? Theme.lineHeight : 1
            }
        }

        WrapRow {
            id: tail

            x: root.width - width
            y: root.isStacked ? root.lineHeight + 10 : (root.lineHeight - height) / 2
            width: Math.min(implicitWidth, root.width)
            toRight: true
        }
    }
}
