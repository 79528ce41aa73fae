import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// One figure of the connection with its graph.
DashboardTile {
    id: root

    default property alias graph: graph.data
    required property string label
    required property string icon
    required property color accent
    required property string value
    // Follows the value without a blank, smaller.
    property string valueUnit
    property string unit
    property string footnote
    property string hint

    Accessible.role: Accessible.StaticText
    Accessible.name: `${root.label} ${value}${valueUnit}${unit}`

    HoverHandler { id: pointer }

    HoverHint {
        text: root.hint
        wanted: pointer.hovered
    }

    RoundBadge {
        id: badge

        x: 14
        y: 14
        icon: root.icon
        accent: root.accent
    }

    AppText {
        id: label

        anchors.left: badge.right
        anchors.leftMargin: 11
        anchors.right: parent.right
        anchors.rightMargin: 14
        y: 14
        text: root.label
        font: Theme.bodySmall
        color: Theme.onSurfaceVariant
        maximumLineCount: 1
        Accessible.ignored: true
    }

    RowLayout {
        id: figures

        anchors.left: label.left
        anchors.right: label.right
        anchors.top: label.bottom
        spacing: 1

        AppText {
            objectName: root.objectName + "-value"
            Layout.alignment: Qt.AlignBaseline
            Layout.maximumWidth: figures.width
            text: root.value
            font: Theme.textFont(22, 800)
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: 12
            maximumLineCount: 1
            Accessible.ignored: true
        }

        AppText {
            Layout.alignment: Qt.AlignBaseline
            visible: text !== ""
            text: root.valueUnit
            font: Theme.textFont(15, 800)
            maximumLineCount: 1
            Accessible.ignored: true
        }

        AppText {
            Layout.fillWidth: true
            Layout.leftMargin: root.valueUnit ? 0 : 3
            Layout.alignment: Qt.AlignBaseline
            text: root.unit
            font: Theme.textFont(13, 600)
            color: Theme.onSurfaceVariant
            maximumLineCount: 1
            Accessible.ignored: true
        }
    }

    Item {
        id: graph

        anchors.left: label.left
        anchors.right: label.right
        anchors.top: figures.bottom
        anchors.topMargin: 6
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 14 + (footnote.visible ? footnote.height : 0)
    }

    AppText {
        id: footnote

        anchors.left: label.left
        anchors.right: label.right
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 14
        visible: text !== ""
        text: root.footnote
        font: Theme.bodySmall
        color: Theme.onSurfaceVariant
        maximumLineCount: 1
    }
}
