import QtQuick
import QtQuick.Layouts
import Tarsil.Update
import Tarsil.Widgets

// Follows the download of a new version up to its installer. Closing it ends nothing.
AppDialogFrame {
    id: root

    required property AppUpdateDownloadController download

    objectName: "app-update-download-dialog"
    title: qsTrId("appUpdateDownload")
    icon: "system_update"
    closeButton: false
    maximumWidth: 508

    AppText {
        Layout.fillWidth: true
        text: root.download.title || qsTrId("softwareUpdate")
        font: Theme.textFont(16, 700)
    }

    AppText {
        Layout.fillWidth: true
        Layout.topMargin: 4 - root.spacing
        Layout.bottomMargin: 22 - root.spacing
        text: "v" + root.download.version
        color: Theme.onSurfaceVariant
    }

    AppUpdateDownloadProgressView {
        Layout.fillWidth: true
        download: root.download
    }

    actions: [
        NextStop { next: close },
        TextButton {
            objectName: "app-update-download-cancel"
            visible: root.download.active && !installing
            readonly property bool installing: root.download.status === AppUpdateDownloadController.AppUpdateDownloadStatus.installing
            text: qsTrId("appUpdateCancelDownload")
            onClicked: root.download.cancel()
        },
        OutlinedButton {
            id: close

            objectName: "app-update-download-close"
            text: root.download.active ? qsTrId("appUpdateBackground") : qsTrId("closeAction")
            onClicked: root.close()
        },
        FilledButton {
            objectName: "app-update-install"
            visible: root.download.installable
            text: qsTrId("appUpdateInstall")
            icon.name: "install_desktop"
            onClicked: root.download.install()
        },
        FilledButton {
            objectName: "app-update-download-retry"
            visible: root.download.repeatable
            text: qsTrId("appUpdateRetry")
            icon.name: "refresh"
            onClicked: root.download.retry()
        }
    ]
}
