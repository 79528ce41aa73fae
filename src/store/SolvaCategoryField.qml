import QtQuick
import Tarsil.Store
import Tarsil.Widgets

// The type of goods that is shown.
DropDown {
    id: control

    required property SolvaStoreHomeController home
    readonly property var types: home.types

    objectName: "solva-category"
    implicitHeight: Math.max(54, words.implicitHeight + 16)
    options: types.map(type => ({ value: type.value, text: qsTrId(type.label), icon: type.icon }))
    value: home.type
    fill: Theme.panel
    framed: false
    spokenLabel: qsTrId("solvaCategories")
    onChosen: value => home.type = value

    // qmllint disable deferred-property-id
    contentItem: Item {
        AppIcon {
            anchors.verticalCenter: parent.verticalCenter
            name: control.options[control.currentIndex]?.icon ?? ""
            size: 24
            color: Theme.primary
        }

        Column {
            id: words

            x: 38
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width - x
            spacing: 1

            AppText {
                width: parent.width
                text: qsTrId("solvaCategories")
                font: Theme.bodySmall
                color: Theme.onSurfaceVariant
                maximumLineCount: 1
                Accessible.ignored: true
            }

            AppText {
                width: parent.width
                text: control.text
                font: Theme.textFont(15, 700)
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: 12
                maximumLineCount: 1
                Accessible.ignored: true
            }
        }
    }
    // qmllint enable deferred-property-id
}
