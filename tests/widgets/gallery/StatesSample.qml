import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

GalleryPage {
    id: page

    head: PageHeader {
        title: qsTrId("practicalTools")
        subtitle: qsTrId("practicalToolsSubtitle")
        icon: "business_center"
        badged: true
        mark: "verified_user"
    }

    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "StatusView"
            use: "In place of what a page or card would show: why it is empty or failed, and the one thing to do now."

            StatusView {
                Layout.fillWidth: true
                icon: "cloud_off"
                title: qsTrId("planCatalogFailed")
                text: qsTrId("apiFailureHelp")
                action: qsTrId("retry")
                actionIcon: "refresh"
            }
            StatusView {
                Layout.fillWidth: true
                icon: "inventory_2"
                text: qsTrId("planCatalogEmpty")
            }
            StatusView {
                Layout.fillWidth: true
                busy: true
                text: qsTrId("loading")
            }
        }
    }

    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "Notice"
            use: "Something to know where it matters, in the colour of its meaning. "
                + "It is said aloud to whoever works beside it, a FailureNotice to everybody."

            Notice { text: qsTrId("advancedSettingsSubtitle") }
            FailureNotice {
                title: qsTrId("planCatalogFailed")
                text: qsTrId("apiFailureHelp")

                TextButton { text: qsTrId("retry") }
                TextButton { text: qsTrId("exportLogs"); icon.name: "download" }
            }
            Notice { icon: "schedule"; accent: Theme.waiting; text: qsTrId("connecting") }
        }

        Specimen {
            name: "FigureTile"
            use: "A figure and what it counts."

            RowLayout {
                spacing: Theme.rowGap

                FigureTile { icon: "cloud_upload"; label: qsTrId("upload"); value: "12.4 GB"; accent: Theme.blue }
                FigureTile { icon: "cloud_download"; label: qsTrId("download"); value: "128.6 GB"; accent: Theme.green }
            }
            FigureTile {
                raised: true
                icon: "account_balance_wallet"
                label: qsTrId("withdrawalAmount")
                value: "¥1,250.00"
                accent: Theme.orange
            }
        }
    }
}
