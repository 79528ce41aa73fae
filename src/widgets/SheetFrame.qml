import QtQuick
import Tarsil.Foundation

// The frame of a view that PageStack.showSheet shows: as a page, beside it, or at the lower edge.
AppScaffold {
    id: root

    property int type: Tarsil.SheetType.page

    signal closed

    color: type === Tarsil.SheetType.bottomSheet ? Theme.overlay : Theme.surface
    actions: IconButton {
        objectName: "sheet-close"
        visible: root.type !== Tarsil.SheetType.page
        icon.name: "close"
        text: qsTrId("closeAction")
        fill: root.type === Tarsil.SheetType.bottomSheet ? Theme.secondaryContainer : "transparent"
        onClicked: root.closed()
    }
}
