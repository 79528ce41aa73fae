pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T

// A field that offers a list. The options are texts, or objects of which `textRole` names the text.
T.ComboBox {
    id: control

    property string label
    property string error
    property int radius: Theme.radius

    implicitWidth: 280
    implicitHeight: topInset + bottomInset + Math.max(48, implicitContentHeight + 24)
    topInset: ground.labelHeight
    bottomInset: ground.errorHeight
    topPadding: topInset
    bottomPadding: bottomInset
    leftPadding: 16
    rightPadding: 44
    opacity: enabled ? 1 : Theme.disabledOpacity
    Accessible.name: label
    Accessible.description: error || displayText

    contentItem: AppText {
        text: control.displayText
        verticalAlignment: Text.AlignVCenter
        maximumLineCount: 1
        Accessible.ignored: true
    }

    indicator: AppIcon {
        x: control.width - width - 12
        y: control.topInset + (control.height - control.topInset - control.bottomInset - height) / 2
        name: "expand_more"
        rotation: control.popup.visible ? 180 : 0

        Behavior on rotation { NumberAnimation { duration: Theme.changeTime } }
    }

    FieldGround {
        id: ground

        z: -1
        y: control.topInset
        width: control.width
        height: control.height - control.topInset - control.bottomInset
        field: control
        label: control.label
        error: control.error
        radius: control.radius
    }

    delegate: MenuRow {
        required property var modelData
        required property int index

        width: ListView.view.width
        text: control.textRole ? modelData[control.textRole] : modelData
        selected: control.currentIndex === index
        highlighted: control.highlightedIndex === index
    }

    popup: OverlayPanel {
        y: control.height - control.bottomInset + 6
        width: control.width
        padding: 6
        radius: Theme.panelRadius
        implicitHeight: Math.min(320, contentItem.implicitHeight + 12)

        contentItem: ListView {
            clip: true
            implicitHeight: contentHeight
            model: control.delegateModel
            currentIndex: control.highlightedIndex
            T.ScrollBar.vertical: ThinScrollbar {}
        }
    }
}
