import QtQuick
import QtQuick.Layouts

// What a dialog explains point by point.
Rectangle {
    id: root

    required property string title
    // { icon, text }, in order
    required property var points

    Layout.fillWidth: true
    implicitHeight: column.implicitHeight + 36
    radius: Theme.radius
    color: Theme.overlayTile

    ColumnLayout {
        id: column

        x: 18
        y: 18
        width: parent.width - 36
        spacing: 14

        AppText {
            Layout.fillWidth: true
            text: root.title
            font: Theme.rowTitle
        }

        Repeater {
            model: root.points

            RowLayout {
                id: point

                required property var modelData

                spacing: Theme.rowGap

                AppIcon {
                    Layout.alignment: Qt.AlignTop
                    name: point.modelData.icon
                    color: Theme.primary
                }

                AppText {
                    Layout.fillWidth: true
                    text: point.modelData.text
                    font: Theme.description
                    lineHeight: Theme.lineHeight
                }
            }
        }
    }
}
