import QtQuick

// One of an OptionGroup whose options stand beside each other.
Pressable {
    id: control

    required property int index
    required property OptionGroup group
    readonly property var option: group.options[index] ?? { text: "" }
    readonly property bool selected: group.holds(option.value)
    property color selectedInk: Theme.primary
    property font labelFont: Theme.textFont(13, 600)
    property bool stacked: false

    signal chosen(value: var)

    implicitHeight: Math.max(34, implicitContentHeight + topPadding + bottomPadding)
    horizontalPadding: 16
    verticalPadding: 6
    objectName: option.name ?? ""
    text: option.text
    icon.name: option.icon ?? ""
    enabled: option.enabled ?? true
    busy: option.busy ?? false
    // Nobody looks for another checkbox by the arrow keys.
    focusPolicy: group.several || index === group.current ? Qt.StrongFocus : Qt.ClickFocus
    role: group.several ? Accessible.CheckBox : Accessible.RadioButton
    isOn: selected
    onActiveFocusChanged: group.follow(index, activeFocus)
    onClicked: if (!selected || group.several) chosen(option.value)

    contentItem: ButtonLabel {
        text: control.text
        font: control.labelFont
        icon: control.icon.name
        busy: control.busy
        shrinks: true
        stacked: control.stacked
        ink: control.selected ? control.selectedInk : Theme.onSurfaceVariant
    }

    background: ControlGround {
        control: control
        ink: Theme.onSurface
        radius: height / 2
        color: control.selected ? Theme.secondaryContainer : "transparent"
        border.width: control.selected ? 0 : 1
        border.color: Theme.line
    }
}
