pragma ComponentBehavior: Bound

import QtQuick
import Tarsil.Dashboard
import Tarsil.Widgets

// What program and core have logged.
RecordsPage {
    id: root

    readonly property CoreLogsPageController logs: records as CoreLogsPageController

    title: qsTrId("logs")
    actions: IconButton {
        objectName: "export-logs"
        icon.name: "save_as"
        text: qsTrId("exportLogs")
        onClicked: root.logs.exportLogs()
    }

    delegate: LogRow {
        id: row

        required property int index

        x: 20
        width: ListView.view.width - 40
        onLevelChosen: level => root.addKeyword(level)

        Divider {
            width: parent.width
            visible: row.index > 0
            opacity: 0.7
        }
    }
}
