import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// The way back for who came here by mistake. It stands under its question where they don't fit beside each other.
GridLayout {
    id: root

    required property string question
    property alias buttonName: button.objectName

    signal clicked

    Layout.alignment: Qt.AlignHCenter
    columns: words.implicitWidth + button.implicitWidth > parent.width ? 1 : 2
    columnSpacing: 0
    rowSpacing: 6

    AppText {
        id: words

        Layout.alignment: Qt.AlignHCenter
        Layout.maximumWidth: root.parent.width
        text: root.question
        color: Theme.onSurfaceVariant
        horizontalAlignment: Text.AlignHCenter
    }

    TextButton {
        id: button

        Layout.alignment: Qt.AlignHCenter
        horizontalPadding: 8
        text: qsTrId("backToLogin")
        onClicked: root.clicked()
    }
}
