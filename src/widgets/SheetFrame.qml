import QtQuick

// The frame of a view that PageStack.showSheet shows: as a page, or beside it with a cross to close it.
AppScaffold {
    id: root

    property bool beside: false

    signal closed

    color: beside ? "transparent" : Theme.surface
    actions: IconButton {
        objectName: "sheet-close"
        visible: root.beside
        icon.name: "close"
        text: qsTrId("closeAction")
        onClicked: root.closed()
    }
}
