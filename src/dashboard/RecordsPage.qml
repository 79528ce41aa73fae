import QtQuick
import Tarsil.Dashboard
import Tarsil.Widgets

// A page with a list that grows at its end and stays there, until its user scrolls.
AppScaffold {
    id: root

    required property ListPageController records
    property alias delegate: list.delegate
    property alias follow: list.follow

    searchable: true
    scroller: list
    Keys.onPressed: event => list.move(event)
    Component.onDestruction: if (records) records.shown = false

    Binding { target: root.records; property: "shown"; value: root.visible }
    Binding { target: root.records; property: "query"; value: root.query }
    Binding { target: root.records; property: "keywords"; value: root.keywords }

    floatingButton: PopInSwitcher {
        value: root.follow
        view: FloatingButton {
            required property bool value

            objectName: "follow-end"
            icon.name: value ? "block" : "vertical_align_top"
            text: value ? qsTrId("停止跟随") : qsTrId("跟随最新内容")
            onClicked: root.follow = !value  // qmllint disable unqualified
        }
    }

    Rectangle {
        anchors.fill: parent
        color: Theme.panel

        FollowToEndScrollView {
            id: list

            objectName: "records"
            anchors.fill: parent
            model: root.records.rows
            header: Item { height: 6 }
            // The last row ends above the floating button.
            footer: Item { height: 84 }
            onUserScrolled: follow = false
        }

        EdgeFades {
            target: list
            ground: Theme.panel
        }

        StatusView {
            objectName: "no-records"
            anchors.fill: parent
            visible: list.count === 0
            icon: "inbox"
            text: root.query || root.keywords.length > 0 ? qsTrId("nothingFound") : qsTrId("nullTip").arg(root.title)
            onVisibleChanged: if (visible && root.query) Speech.say(qsTrId("nothingFound"))
        }

        Divider { width: parent.width }
    }
}
