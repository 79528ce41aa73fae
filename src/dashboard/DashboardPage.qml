import QtQuick
import Tarsil.Dashboard
import Tarsil.Widgets

// The page that people look at every day: connect, by which node, and what flows.
Loader {
    id: root

    required property DashboardControllers controllers
    readonly property bool compact: Window.width <= Theme.compactWidth

    function show() {
        const properties = { controllers: controllers }
        setSource(compact ? "CompactDashboardPage.qml" : "DesktopDashboardPage.qml", properties)
    }

    onCompactChanged: show()
    Component.onCompleted: if (status === Loader.Null) show()
}
