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

    // A page that is left has no window, and no width.
    onCompactChanged: if (Window.window) show()
    Component.onCompleted: if (status === Loader.Null) show()
}
