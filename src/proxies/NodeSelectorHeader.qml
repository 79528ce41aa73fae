import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

RowLayout {
    id: root

    required property bool narrow

    signal closed

    spacing: Theme.rowGap

    AppIcon {
        Layout.leftMargin: root.narrow ? 18 : 24
        name: "alt_route"
        size: 24
        color: Theme.primary
    }

    AppText {
        Layout.fillWidth: true
        text: qsTrId("proxyGroup")
        font: Theme.panelTitle
        maximumLineCount: 1
    }

    IconButton {
        objectName: "node-selector-close"
        Layout.topMargin: 16
        Layout.bottomMargin: 16
        Layout.rightMargin: root.narrow ? 10 : 16
        icon.name: "close"
        text: qsTrId("closeAction")
        onClicked: root.closed()
    }
}
