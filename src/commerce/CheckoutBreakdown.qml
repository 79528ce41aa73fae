pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Layouts
import Tarsil.Commerce
import Tarsil.Widgets

// How the sum comes about. All amounts end below each other.
Rectangle {
    id: root

    required property AppCheckoutController checkout
    readonly property bool narrow: width < 420
    readonly property int margin: narrow ? 0 : 18

    objectName: "app-checkout-breakdown"
    implicitHeight: column.implicitHeight + (narrow ? 8 : 28)
    Layout.fillWidth: true
    visible: checkout.breakdown.length > 0
    opacity: checkout.outdated ? Theme.disabledOpacity : 1
    radius: Theme.radius
    // In a narrow window a ground of its own would push the sums below their labels.
    color: narrow ? "transparent" : Theme.dark ? Theme.surfaceContainerHigh : Theme.tile

    ColumnLayout {
        id: column

        x: root.margin
        y: root.narrow ? 4 : 14
        width: parent.width - 2 * x
        spacing: 7

        Repeater {
            model: root.checkout.breakdown

            ColumnLayout {
                id: row

                required property var modelData

                spacing: 7

                Divider { visible: row.modelData.ruled }

                FactRow {
                    visible: row.modelData.value !== ""
                    label: row.modelData.label
                    value: row.modelData.value
                    toRight: true
                    strong: row.modelData.strong
                    font: row.modelData.total ? Theme.textFont(20, 800) : Theme.textFont(14, 700)
                    ink: row.modelData.total ? Theme.primary : Theme.onSurface
                }

                AppText {
                    Layout.fillWidth: true
                    visible: row.modelData.value === ""
                    text: row.modelData.label
                    font: Theme.bodySmall
                    color: Theme.onSurfaceVariant
                    lineHeight: Theme.lineHeight
                }
            }
        }
    }
}
