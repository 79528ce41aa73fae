import QtQuick
import QtQuick.Layouts
import Tarsil.System
import Tarsil.Widgets

// Whether the program starts when its user signs in to the computer.
ColumnLayout {
    id: root

    required property LaunchAtLoginRowController launch
    readonly property bool busy: launch.reading || launch.applying

    spacing: 0
    Layout.fillWidth: true
    Component.onCompleted: launch.refresh()

    NextStop { next: row }

    AdvancedSettingsControlRow {
        id: row

        text: qsTrId("autoLaunch")
        description: root.launch.reading ? qsTrId("autoLaunchReading")
                     : root.launch.applying ? qsTrId("autoLaunchApplying") : qsTrId("autoLaunchDesc")
        pressable: true
        enabled: !root.busy && !root.launch.blocked
        isOn: root.launch.launches
        onClicked: root.launch.toggle(!root.launch.launches)

        ProgressRing {
            objectName: "auto-launch-progress"
            width: 18
            height: 18
            visible: root.busy
        }

        AppSwitch {
            objectName: "auto-launch-switch"
            focusPolicy: Qt.NoFocus
            Accessible.ignored: true
            value: root.launch.launches
            onToggled: value => root.launch.toggle(value)
        }
    }

    RowLayout {
        visible: root.launch.error !== ""
        spacing: Theme.gap
        Layout.fillWidth: true
        Layout.topMargin: Theme.gap

        NewsText {
            objectName: "auto-launch-error"
            Layout.fillWidth: true
            text: root.launch.error
            color: Theme.error
        }

        TextButton {
            objectName: "auto-launch-retry"
            visible: root.launch.blocked
            enabled: !root.busy
            text: qsTrId("retry")
            onClicked: root.launch.refresh()
        }
    }
}
