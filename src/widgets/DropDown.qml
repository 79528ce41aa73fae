import QtQuick
import Tarsil.Widgets

// One of several options, as a field of a form. They are objects with `value`, `text` and perhaps `icon`, `name` or
// `enabled`. Thousands come as NamedRows with the role `text`, whose names are the values.
Pressable {
    id: control

    required property var options
    required property var value
    property string label
    // For assistive tools, where the label stands elsewhere.
    property string spokenLabel: label
    property string error
    // As of AppTextField.
    property bool judged: true
    readonly property string shownError: judged ? error : ""
    property int radius: Theme.radius
    property color fill: "transparent"
    property bool framed: true
    readonly property alias opened: menu.opened
    readonly property int currentIndex: menu.currentIndex

    signal chosen(value: var)

    text: menu.textAt(currentIndex)
    implicitWidth: 280
    implicitHeight: topInset + bottomInset + Math.max(48, implicitContentHeight + 24)
    topInset: ground.labelHeight
    bottomInset: ground.errorHeight
    topPadding: topInset
    bottomPadding: bottomInset
    leftPadding: 16
    rightPadding: 44
    role: Accessible.ComboBox
    Accessible.name: `${spokenLabel} ${text}`.trim()
    Accessible.description: shownError
    onClicked: menu.open()
    Keys.onUpPressed: menu.open()
    Keys.onDownPressed: menu.open()
    Keys.onPressed: event => {
        if (!event.accepted && event.text > " ") menu.search(event)
    }

    contentItem: AppText {
        text: control.text
        verticalAlignment: Text.AlignVCenter
        maximumLineCount: 1
        Accessible.ignored: true
    }

    AppIcon {
        x: control.width - width - 12
        y: control.topInset + (control.height - control.topInset - control.bottomInset - height) / 2
        name: "expand_more"
        rotation: menu.visible ? 180 : 0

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
        error: control.shownError
        radius: control.radius
        color: control.fill
        framed: control.framed
    }

    PopupMenu {
        id: menu

        readonly property real below: control.height - control.bottomInset + 6
        property real fieldTop  // in the window

        // Above the field where there is room only there.
        y: fieldTop + below + height + margins > (window?.height ?? 0) && fieldTop - 6 - height >= margins ? -6 - height
            : below
        width: control.width
        height: Math.min(320, implicitHeight)
        options: control.options
        value: control.value
        onAboutToShow: fieldTop = control.mapToItem(null, 0, 0).y
        onChosen: value => control.chosen(value)
    }
}
