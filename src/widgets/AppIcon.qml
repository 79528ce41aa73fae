import QtQuick

// A glyph of the icon font by its name, such as "power_settings_new". Whoever shows it bears the accessible name.
Text {
    id: root

    property string name
    property int size: 20

    width: size
    height: size
    text: name
    color: Theme.onSurfaceVariant
    font.family: Theme.iconFont
    font.pixelSize: size
    horizontalAlignment: Text.AlignHCenter
    verticalAlignment: Text.AlignVCenter
    textFormat: Text.PlainText
}
