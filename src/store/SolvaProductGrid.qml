import QtQuick
import Tarsil.Store
import Tarsil.Widgets

// Cards in columns. Of a thousand only those in sight are made.
Item {
    id: root

    required property SolvaStoreHomeController home
    required property Flickable page
    readonly property int columns: width < 680 ? 1 : width < 1060 ? 2 : 3
    readonly property int gap: 16
    readonly property real cardWidth: (width - (columns - 1) * gap) / columns
    readonly property real cardHeight: 410 + 240 * Math.max(0, Theme.textScale - 1)
    readonly property real step: cardHeight + gap
    // How far the page has passed its beginning.
    readonly property real passed: {
        page.contentHeight  // else it doesn't follow what grows above it
        return page.contentY - mapToItem(page.contentItem, 0, 0).y
    }
    readonly property int firstRow: Math.floor(passed / step) - 1
    readonly property int lastRow: Math.floor((passed + page.height) / step) + 1

    implicitHeight: Math.ceil(home.count / columns) * step - gap

    // Qt 6.4 can't load an inline component of a file whose components are bound.
    // qmllint disable unqualified
    Repeater {
        model: root.home.products

        Loader {
            id: place

            required property var model  // its texts are made for the cards alone
            required property int index
            readonly property int row: Math.floor(index / root.columns)

            x: (index % root.columns) * (root.cardWidth + root.gap)
            y: row * root.step
            width: root.cardWidth
            height: root.cardHeight
            active: row >= root.firstRow && row <= root.lastRow
            sourceComponent: SolvaProductCard {
                name: place.model.name
                product: place.model.product
                home: root.home
            }
        }
    }
    // qmllint enable unqualified
}
