pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Tarsil.Dashboard
import Tarsil.Widgets

// The connections that went through the core.
RecordsPage {
    id: root

    // Who comes back from the details finds the row that he read.
    property bool hasRead: false
    readonly property RequestsPageController requests: records as RequestsPageController

    title: qsTrId("requests")

    delegate: ConnectionListItem {
        id: row

        required property int index

        objectName: "request-" + index
        x: 8
        width: ListView.view.width - 16
        onKeywordChosen: keyword => root.addKeyword(keyword)
        marked: root.hasRead && ListView.isCurrentItem
        onClicked: {
            ListView.view.currentIndex = index
            root.hasRead = true;
            (root.T.StackView.view as PageStack).showSheet(details, {
                facts: root.requests.detailsOf(index),
                chains: entry.chains
            })
        }

        Divider {
            x: row.leftPadding
            width: parent.width - 2 * x
            visible: row.index > 0
            opacity: 0.7
        }
    }

    Component {
        id: details

        ConnectionDetailView {}
    }
}
