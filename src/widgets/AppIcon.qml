import QtQuick

// A glyph of the icon font by its name, such as "power_settings_new". Whoever shows it bears the accessible name.
Text {
    id: root

    property string name
    property int size: 20
    // Something new waits there. The dot has a name of its own.
    property bool dot: false
    property string dotName

    width: size
    height: size
    text: name
    color: Theme.onSurfaceVariant
    font.family: Theme.iconFont
    font.pixelSize: size
    horizontalAlignment: Text.AlignHCenter
    verticalAlignment: Text.AlignVCenter
    textFormat: Text.PlainText

    Rectangle {
        objectName: root.dotName
        anchors.right: parent.right
        anchors.rightMargin: -width / 4
        y: -height / 4
        width: Math.max(8, root.size / 3)
        height: width
        radius: width / 2
        visible: root.dot
        color: Theme.error
    }
}
