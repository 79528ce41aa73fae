import QtQuick
import Tarsil.Widgets

// The shown group, where the list of groups has no room.
DropDown {
    required property var names

    objectName: "proxy-group-menu"
    options: names.map(name => ({ value: name, text: name }))
}
