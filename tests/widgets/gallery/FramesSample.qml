import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// Lists, groups, an empty page and what moves.
AppScaffold {
    id: page

    title: qsTrId("logs")
    searchable: true
    loading: true
    keywords: ["info", "warning"]
    actions: IconButton {
        icon.name: "save_as"
        text: qsTrId("exportLogs")
    }
    floatingButton: FloatingButton {
        icon.name: "vertical_align_top"
        text: qsTrId("more")
    }

    RowLayout {
        anchors.fill: parent
        anchors.margins: 16
        spacing: 16

        ColumnLayout {
            Layout.alignment: Qt.AlignTop
            Layout.fillWidth: true
            Layout.preferredWidth: 1
            spacing: 12

            Row {
                spacing: 16

                MorphingLoadingIndicator {}
                SpinningGearIcon { active: true }
                OnlineStatusDot { online: true }
                OnlineStatusDot { online: undefined }
            }

            DataEmptyIllustration { visible: page.height > 700 }
        }

        StatusView {
            Layout.fillWidth: true
            Layout.fillHeight: true
            Layout.preferredWidth: 1
            visible: page.width > 700
            title: qsTrId("nullTip").arg(qsTrId("logs"))

            LogEmptyIllustration {}
        }
    }
}
