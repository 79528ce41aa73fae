pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// For how long a plan is renewed. The answer is the period.
AppDialogFrame {
    id: root

    // { value, text, price } of each.
    required property var periods
    // The renewal leaves the used traffic as it is.
    required property bool keepsTraffic

    objectName: "subscription-renewal-period-dialog"
    title: qsTrId("renewalNoticeTitle")
    spoken: keepsTraffic ? qsTrId("renewalDoesNotResetTraffic") : ""
    icon: "event_repeat"
    closeButton: false
    maximumWidth: 430
    spacing: Theme.gap
    onAboutToShow: choices.itemAt(0).focus = true

    Notice {
        Layout.bottomMargin: 10
        visible: root.keepsTraffic
        text: qsTrId("renewalDoesNotResetTraffic")
        accent: Theme.waiting
    }

    AppText {
        Layout.fillWidth: true
        Layout.bottomMargin: 2
        text: qsTrId("selectRenewalPeriod")
        font: Theme.rowTitle
        Accessible.role: Accessible.Heading
    }

    Repeater {
        id: choices

        model: root.periods

        Pressable {
            id: period

            required property var modelData

            objectName: "subscription-renewal-period-" + modelData.value
            Layout.fillWidth: true
            implicitHeight: Math.max(50, implicitContentHeight + 20)
            horizontalPadding: 16
            text: `${modelData.text} ${modelData.price}`
            onClicked: root.answer(modelData.value)

            contentItem: RowLayout {
                spacing: Theme.rowGap

                AppText {
                    Layout.fillWidth: true
                    text: period.modelData.text
                    font: Theme.button
                    Accessible.ignored: true
                }

                AppText {
                    text: period.modelData.price
                    font: Theme.textFont(16, 800)
                    color: Theme.primary
                    Accessible.ignored: true
                }
            }

            background: ControlGround {
                control: period
                ink: Theme.onSurface
                border.width: 1
                border.color: Theme.line
            }
        }
    }

    actions: TextButton {
        text: qsTrId("cancel")
        onClicked: root.close()
    }
}
