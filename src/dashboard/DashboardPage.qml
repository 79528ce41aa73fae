import QtQuick
import Tarsil.Account
import Tarsil.Dashboard
import Tarsil.Widgets

// The page that people look at every day: connect, by which node, and what flows.
Loader {
    id: root

    required property DashboardControllers controllers
    required property AccountHeaderController account
    // What can be done about the plan, while there is anything to do.
    property Component planActions
    // Beside the brand of a narrow window, which has no bar for them and the account.
    property Component quickButtons
    readonly property bool compact: Window.width <= Theme.compactWidth

    function show() {
        const properties = { controllers: controllers, planActions: planActions, focus: true }
        const own = { account: account, quickButtons: quickButtons }
        if (compact) setSource("CompactDashboardPage.qml", Object.assign(properties, own))
        else setSource("DesktopDashboardPage.qml", properties)
    }

    onCompactChanged: show()
    Component.onCompleted: if (status === Loader.Null) show()
}
