import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// The head of a panel: an icon, what it is about, and what can be done there.
RowLayout {
    id: root

    default property alias tail: end.data
    required property string title
    required property string icon

    spacing: Theme.rowGap

    SettingsIconBadge {
        icon: root.icon
        accent: Theme.primary
    }

    UnbrokenText {
        Layout.fillWidth: true
        text: root.title
        full: Theme.panelTitle
        elide: Text.ElideNone  // the row may not know yet that it takes two lines
        verticalAlignment: Text.AlignVCenter
        Accessible.role: Accessible.Heading
    }

    RowLayout {
        id: end
    }
}
