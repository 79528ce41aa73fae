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
        // Else it doesn't follow when what stands around it is laid out anew.
        page.contentHeight + y + (parent?.y ?? 0)
        return page.contentY - mapToItem(page.contentItem, 0, 0).y
    }
    readonly property int firstRow: Math.floor(passed / step) - 1
    readonly property int lastRow: Math.floor((passed + page.height) / step) + 1

    property int places: 0
    readonly property int count: home.count

    onCountChanged: places = Math.max(places, count)
    Component.onCompleted: places = Math.max(places, count)
    implicitHeight: Math.ceil(home.count / columns) * step - gap

    // Qt 6.4 can't load an inline component of a file whose components are bound.
    // qmllint disable unqualified
    Repeater {
        // It never shrinks: to take a thousand places away lasts longer than a frame.
        model: root.places

        Loader {
            id: place

            required property int index
            readonly property int row: Math.floor(index / root.columns)

            x: (index % root.columns) * (root.cardWidth + root.gap)
            y: row * root.step
            width: root.cardWidth
            height: root.cardHeight
            active: index < root.home.count && row >= root.firstRow && row <= root.lastRow
            sourceComponent: SolvaProductCard {
                product: {
                    root.home.count  // as often as the list changes
                    return root.home.productAt(place.index)
                }
                home: root.home
            }
        }
    }
    // qmllint enable unqualified
}
