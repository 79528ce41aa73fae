import QtQuick
import Tarsil.Widgets

// The frame of a view that PageStack.showSheet shows: as a page, beside it, or at the lower edge.
AppScaffold {
    id: root

    property int type: Looks.SheetType.page

    signal closed

    color: type === Looks.SheetType.bottomSheet ? Theme.overlay : Theme.surface
    actions: IconButton {
        objectName: "sheet-close"
        visible: root.type !== Looks.SheetType.page
        icon.name: "close"
        text: qsTrId("closeAction")
        fill: root.type === Looks.SheetType.bottomSheet ? Theme.secondaryContainer : "transparent"
        onClicked: root.closed()
    }
}
