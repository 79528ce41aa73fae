pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Controls
import QtQuick.Layouts
import Tarsil.Widgets

// All pages of the gallery, with the one that is shown. In a narrow window that page stands alone.
ApplicationWindow {
    id: window

    required property string page
    required property list<string> pages

    visible: true
    title: page
    color: Theme.page

    RowLayout {
        anchors.fill: parent
        spacing: 0

        Rectangle {
            Layout.fillHeight: true
            implicitWidth: 200
            visible: window.width >= 900
            color: Theme.panel

            Column {
                x: 12
                y: 12
                width: parent.width - 24

                Repeater {
                    model: window.pages

                    TextButton {
                        required property string modelData

                        width: parent.width
                        text: modelData
                        fill: modelData === window.page ? Theme.secondaryContainer : "transparent"
                        onClicked: window.page = modelData
                    }
                }
            }

            WrapRow {
                x: 12
                anchors.bottom: parent.bottom
                anchors.bottomMargin: 12
                width: parent.width - 24

                IconButton {
                    icon.name: "contrast"
                    text: "Light, dark, pure black"
                    onClicked: {
                        const black = Theme.dark && !Theme.pureBlack
                        Theme.dark = !Theme.dark || black
                        Theme.pureBlack = black
                    }
                }
                IconButton {
                    icon.name: "format_size"
                    text: "Text at 100 or 140 %"
                    onClicked: Theme.textScale = Theme.textScale > 1 ? 1 : 1.4
                }
            }
        }

        Loader {
            Layout.fillWidth: true
            Layout.fillHeight: true
            focus: true
            source: window.page + "Sample.qml"
        }
    }
}
