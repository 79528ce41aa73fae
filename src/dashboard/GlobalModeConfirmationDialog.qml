import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// What global mode does, before it is switched on.
AppDialogFrame {
    id: root

    objectName: "global-mode-confirmation"
    title: qsTrId("switchToGlobalMode")
    spoken: qsTrId("globalModeWarningDescription")
    icon: "warning"
    accent: Theme.waiting
    maximumWidth: 610
    blurred: false
    shade: 0.48
    spacing: 16
    mainButton: confirm
    onAccepted: confirm.clicked()

    AppText {
        Layout.fillWidth: true
        text: qsTrId("globalModeWarningDescription")
        color: Theme.onSurfaceVariant
        lineHeight: Theme.lineHeight
    }

    PointsBox {
        title: qsTrId("whatHappensAfterSwitch")
        points: [
            { icon: "check_circle", text: qsTrId("dailyBrowsingRuleMode") },
            { icon: "router", text: qsTrId("proxyNeededChooseNode") }
        ]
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
                id: confirm

                objectName: "global-mode-confirm"
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.preferredWidth: 1
                Layout.minimumHeight: 54
                text: qsTrId("switchAndKeepCurrentNode")
                onClicked: root.answer({ dontShowAgain: silence.value })
            }

            TonalButton {
                objectName: "global-mode-cancel"
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.preferredWidth: 1
                Layout.minimumHeight: 54
                text: qsTrId("cancel")
                onClicked: root.close()
            }
        }
    }
}
