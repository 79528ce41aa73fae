import QtQuick

// The ring in a button that is busy. Most never are, so it is made when it is needed.
Loader {
    id: root

    required property color color

    width: 20
    height: 20
    source: Qt.resolvedUrl("ProgressRing.qml")
    onLoaded: (item as ProgressRing).color = Qt.binding(() => root.color)
}
