import QtQuick
import QtQuick.Layouts
import Tarsil.Update
import Tarsil.Widgets

// How far the download of a new version has come.
ColumnLayout {
    id: root

    required property AppUpdateDownloadController download

    spacing: 0

    NewsText {
        objectName: "app-update-download-status"
        Layout.fillWidth: true
        text: qsTrId(root.download.statusText)
        font: Theme.textFont(14, 600)
        color: root.download.status === AppUpdateDownloadController.AppUpdateDownloadStatus.failed ? Theme.error : Theme.onSurface
    }

    ProgressLine {
        objectName: "app-update-download-progress"
        Layout.fillWidth: true
        Layout.topMargin: 14
        visible: root.download.active
        implicitHeight: 6
        value: root.download.fraction
    }

    WrapRow {
        Layout.fillWidth: true
        Layout.topMargin: 10
        visible: root.download.received !== ""
        spacing: 16

        AppText {
            objectName: "app-update-download-bytes"
            text: root.download.total ? qsTrId("appUpdateProgress").arg(root.download.received).arg(root.download.total)
                                      : root.download.received
            font: Theme.description
            color: Theme.onSurfaceVariant
        }

        AppText {
            objectName: "app-update-download-percentage"
            visible: root.download.fraction >= 0
            text: Math.floor(100 * root.download.fraction) + "%"
            font: Theme.textFont(13, 700)
        }
    }
}
