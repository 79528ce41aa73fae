import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// A control in its states, below its name and a sentence that says when it is the right one.
ColumnLayout {
    id: root

    required property string name
    required property string use

    spacing: Theme.gap
    Layout.fillWidth: true
    Layout.alignment: Qt.AlignTop
    Layout.bottomMargin: Theme.rowGap

    AppText {
        Layout.fillWidth: true
        text: root.name
        font: Theme.rowTitle
    }

    AppText {
        Layout.fillWidth: true
        Layout.bottomMargin: 4
        text: root.use
        font: Theme.description
        color: Theme.onSurfaceVariant
        lineHeight: Theme.lineHeight
    }
}
