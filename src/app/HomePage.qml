import QtQuick
import Tarsil.App
import Tarsil.Backend
import Tarsil.Dashboard
import Tarsil.Settings

// The dashboard, with what it shows of other parts of the program.
DashboardPage {
    id: root

    required property SettingsControllers settings
    required property ApiStatusController apiStatus

    // qmllint disable unqualified
    quickButtons: QuickButtons {
        settings: root.settings
        apiStatus: root.apiStatus
    }
    // qmllint enable unqualified
}
