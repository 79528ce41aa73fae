import QtQuick
import Tarsil.Widgets

// Icon and text in the middle of a button. A text that takes several lines keeps its icon beside it.
Item {
    id: root

    required property string text
    required property font font
    required property string icon
    required property bool busy
    required property color ink
    // Gets smaller where it doesn't fit, instead of taking a second line.
    property bool shrinks: false
    // The icon stands above the text instead of beside it.
    property bool stacked: false
    // It stands behind the text.
    property bool iconLast: false
    readonly property int shift: stacked ? 10 : 0
    readonly property int leadWidth: icon || busy ? 20 + (text ? Theme.gap : 0) : 0
    readonly property int besideText: stacked ? 0 : leadWidth
    readonly property real leadX: stacked ? (width - 20) / 2
        : iconLast ? label.x + (label.width + label.contentWidth) / 2 + Theme.gap
        : label.x + (label.width - label.contentWidth) / 2 - leadWidth

    implicitWidth: leadWidth + Math.ceil(TextWidth.of(text, font))
    implicitHeight: label.implicitHeight

    // No binding: what stands on this line may move the text, and the last move counts.
    function placeBaseline() {
        baselineOffset = label.y + label.baselineOffset;
    }

    AppIcon {
        x: root.leadX
        anchors.verticalCenter: parent.verticalCenter
        anchors.verticalCenterOffset: -root.shift
        visible: root.icon !== "" && !root.busy
        name: root.icon
        color: root.ink
    }

    BusyRing {
        x: root.leadX
        anchors.verticalCenter: parent.verticalCenter
        anchors.verticalCenterOffset: -root.shift
        active: root.busy
        color: root.ink
    }

    AppText {
        id: label

        // No width of its own: that would stay behind where the button gets its width from this text.
        anchors.left: parent.left
        anchors.leftMargin: root.iconLast ? 0 : root.besideText
        anchors.right: parent.right
        anchors.rightMargin: root.iconLast ? root.besideText : 0
        anchors.verticalCenter: parent.verticalCenter
        anchors.verticalCenterOffset: root.shift
        text: root.text
        font: root.font
        color: root.ink
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
        maximumLineCount: root.shrinks ? 1 : 3
        fontSizeMode: root.shrinks ? Text.HorizontalFit : Text.FixedSize
        minimumPixelSize: 9
        Accessible.ignored: true
        onYChanged: root.placeBaseline()
        onBaselineOffsetChanged: root.placeBaseline()
    }
}
