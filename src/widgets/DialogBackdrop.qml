import QtQuick
import QtQuick.Templates as T

// What lies between a page and the dialog above it: darkness, and the page out of focus. A dialog above another one only
// darkens.
Item {
    id: root

    objectName: "dialog-backdrop"

    property bool blurred: true
    property real shade: 0.38
    readonly property Item page: T.ApplicationWindow.contentItem
    readonly property bool isLowest: root ===
        Array.from(parent?.children ?? []).find(item => item.objectName === objectName && item.shade > 0)
    // The blur comes when the dialog is there: the first one takes a moment to prepare, and the dialog would stutter.
    property bool settled: false

    onOpacityChanged: if (opacity === 1) settled = true

    // A page may go together with its dialog. A Behavior that is written to after that ends the program.
    Component.onDestruction: fading.enabled = false

    Behavior on opacity {
        id: fading

        NumberAnimation { duration: Theme.dialogTime }
    }

    Loader {
        anchors.fill: parent
        active: root.settled && root.blurred && root.isLowest && root.page !== null && GraphicsInfo.api !== GraphicsInfo.Software
        source: "PageBlur.qml"
        onLoaded: (item as PageBlur).page = root.page
    }

    Rectangle {
        anchors.fill: parent
        color: "black"
        opacity: root.shade
    }
}
