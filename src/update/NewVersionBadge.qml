import QtQuick
import QtQuick.Layouts
import Tarsil.Update
import Tarsil.Widgets

// Marks its label while a newer version is known.
RowLayout {
    id: root

    required property AppUpdateController check
    default property alias label: label.data

    spacing: 8

    RowLayout { id: label }

    Rectangle {
        objectName: "app-update-red-dot"
        visible: root.check.newVersion !== ""
        implicitWidth: 8
        implicitHeight: 8
        radius: 4
        color: "#e53935"
        Accessible.role: Accessible.StaticText
        Accessible.name: qsTrId("discoverNewVersion")
    }
}
