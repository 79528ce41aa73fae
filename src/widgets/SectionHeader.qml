import QtQuick
import QtQuick.Layouts

// The heading of a group of rows.
AppText {
    Layout.fillWidth: true
    font: Theme.textFont(14, 600)
    color: Qt.alpha(Theme.onSurfaceVariant, 0.8)
}
