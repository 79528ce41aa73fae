import QtQuick
import QtQuick.Layouts
import Tarsil.AccountCentre
import Tarsil.Dashboard
import Tarsil.Widgets

// The plan, until when it lasts, and the way to another one.
CompactCard {
    id: root

    required property PlanController plan
    required property AccountHeaderController account
    readonly property bool stacked: availableWidth < 430 || 14 * Theme.scale > 16

    signal plansWanted

    objectName: stacked ? "tarsil-mobile-account-stacked" : "tarsil-mobile-account-inline"
    padding: 12

    GridLayout {
        columns: root.stacked ? 1 : 2
        columnSpacing: Theme.rowGap
        rowSpacing: 2

        RowLayout {
            spacing: Theme.rowGap

            RoundBadge {
                Layout.alignment: Qt.AlignTop
                icon: root.plan.signedIn ? "check_circle" : "person"
                accent: root.plan.signedIn ? Theme.good : Theme.onSurfaceVariant
            }

            ColumnLayout {
                spacing: 1

                AppText {
                    Layout.fillWidth: true
                    text: root.plan.signedIn ? qsTrId("loggedIn") : qsTrId("noActivePlan")
                    font: Theme.rowTitle
                }

                AppText {
                    objectName: "plan-summary"
                    Layout.fillWidth: true
                    visible: root.plan.signedIn
                    text: root.account.plan
                    font: Theme.bodySmall
                    color: Theme.onSurfaceVariant
                    maximumLineCount: root.stacked ? 9 : 1
                }

                AppText {
                    objectName: "tarsil-mobile-next-plan-reset"
                    Layout.fillWidth: true
                    visible: text !== ""
                    text: root.account.reset
                    font: Theme.textFont(12, 700)
                    color: Theme.primary
                    maximumLineCount: root.stacked ? 9 : 1
                }
            }
        }

        TonalButton {
            objectName: "tarsil-mobile-purchase"
            Layout.alignment: Qt.AlignRight
            visible: root.plan.offersPlans
            implicitHeight: Math.max(32, implicitContentHeight + 8)
            horizontalPadding: 14
            verticalPadding: 4
            text: qsTrId("purchasePlan")
            icon.name: "workspace_premium"
            onClicked: root.plansWanted()
        }
    }
}
