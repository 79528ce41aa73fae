import QtQuick
import Tarsil.Widgets

// Brings an item into view in all that scrolls around it once its page has had the time to make room.
Timer {
    required property Item item

    onTriggered: {
        for (let around = item.parent; around; around = around.parent) (around as ScrollArea)?.reveal(item)
    }
}
