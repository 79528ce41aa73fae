import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// What global mode does, before it is switched on.
AppDialogFrame {
    id: root

    component Point: RowLayout {
        id: point

        required property string icon
        required property string text

        Layout.fillWidth: true
        spacing: Theme.rowGap

        RoundBadge {
            Layout.alignment: Qt.AlignTop
            implicitWidth: 30
            icon: point.icon
            accent: Theme.primary
        }

        AppText {
            Layout.fillWidth: true
            text: point.text
            font: Theme.button
            lineHeight: Theme.lineHeight
        }
    }

    objectName: "global-mode-confirmation"
    title: qsTrId("switchToGlobalMode")
    icon: "warning"
    accent: Theme.waiting
    maximumWidth: 610
    blurred: false
    shade: 0.48
    spacing: 16

    AppText {
        Layout.fillWidth: true
        text: qsTrId("globalModeWarningDescription")
        color: Theme.onSurfaceVariant
        lineHeight: Theme.lineHeight
    }

    Rectangle {
        Layout.fillWidth: true
        implicitHeight: points.implicitHeight + 36
        radius: Theme.radius
        color: Theme.overlayTile

        ColumnLayout {
            id: points

            x: 18
            y: 18
            width: parent.width - 36
            spacing: Theme.rowGap

            AppText {
                Layout.fillWidth: true
                text: qsTrId("whatHappensAfterSwitch")
                font: Theme.rowTitle
            }

            Point {
                icon: "check_circle"
                text: qsTrId("dailyBrowsingRuleMode")
            }

            Point {
                icon: "router"
                text: qsTrId("proxyNeededChooseNode")
            }
        }
    }

    LabelledCheckbox {
        id: silence

        objectName: "global-mode-silence"
        Layout.fillWidth: true
        text: qsTrId("dontShowAgain")
        onToggled: on => value = on
    }

    // As wide as the dialog.
    actions: Item {
        implicitWidth: root.availableWidth
        implicitHeight: buttons.implicitHeight

        GridLayout {
            id: buttons

            width: parent.width
            columns: root.window?.width < 520 ? 1 : 2
            columnSpacing: Theme.rowGap
            rowSpacing: Theme.gap

            FilledButton {
                objectName: "global-mode-confirm"
                Layout.fillWidth: true
                Layout.preferredWidth: 1
                implicitHeight: 54
                text: qsTrId("switchAndKeepCurrentNode")
                onClicked: root.answer({ dontShowAgain: silence.value })
            }

            TonalButton {
                objectName: "global-mode-cancel"
                Layout.fillWidth: true
                Layout.preferredWidth: 1
                implicitHeight: 54
                text: qsTrId("cancel")
                onClicked: root.close()
            }
        }
    }
}
