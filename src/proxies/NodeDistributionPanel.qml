import QtQuick
import QtQuick.Layouts
import Tarsil.Proxies
import Tarsil.Widgets

// Where the nodes stand, and how many of them are up.
Panel {
    id: root

    required property NodeStatusController status
    required property bool narrow

    objectName: "tarsil-node-status-map"
    stretched: true
    padding: 0
    topPadding: narrow ? 10 : 18
    bottomPadding: topPadding
    spacing: 0

    Item {
        Layout.fillWidth: true
        Layout.leftMargin: root.narrow ? 14 : 24
        Layout.rightMargin: Layout.leftMargin
        implicitHeight: root.narrow ? 24 * Theme.scale : Theme.buttonHeight

        AppIcon {
            anchors.verticalCenter: parent.verticalCenter
            name: "shield"
            color: Theme.primary
        }

        // It gets smaller rather than taking room from the map.
        AppText {
            x: 20 + Theme.gap
            width: parent.width - x
            height: parent.height
            text: qsTrId("globalNodeDistribution")
            font: root.narrow ? Theme.textFont(16, 800) : Theme.panelTitle
            fontSizeMode: Text.Fit
            minimumPixelSize: 12
            maximumLineCount: 2
            verticalAlignment: Text.AlignVCenter
        }
    }

    // From edge to edge: the sea is the panel itself.
    NodeMapPage {
        id: world

        Layout.fillWidth: true
        Layout.fillHeight: true
        Layout.leftMargin: 1
        Layout.rightMargin: 1
        map: root.status.map
        showAttribution: !root.narrow
        fade: root.narrow ? 12 : 24
        // At the lower left there are few nodes.
        toolbar.x: Math.min(root.narrow ? 10 : 24, (width - toolbar.width) / 2)
        toolbar.y: root.narrow ? height - toolbar.height - 2 : 6
    }

    // A low map is too full for it.
    AppText {
        Layout.alignment: Qt.AlignRight
        Layout.rightMargin: 14
        visible: root.narrow
        text: world.attribution
        font.pixelSize: 10
        color: Theme.onSurfaceVariant
        opacity: 0.7
    }

    Row {
        id: figures

        // They share the width evenly, or where there is little by what their words need.
        function widthOf(tile: NodeStatusStatTile): real {
            const room = width - 2 * spacing
            return width < 260 ? room * tile.need / (countries.need + nodes.need + availability.need) : room / 3
        }

        Layout.fillWidth: true
        Layout.leftMargin: root.narrow ? 10 : 18
        Layout.rightMargin: Layout.leftMargin
        Layout.topMargin: root.narrow ? 2 : 12
        spacing: Theme.gap

        NodeStatusStatTile {
            id: countries

            objectName: "tarsil-node-status-country-count"
            width: figures.widthOf(this)
            narrow: root.narrow
            icon: "public"
            label: qsTrId("countriesAndRegions")
            value: root.status.regionCount || "--"
        }

        NodeStatusStatTile {
            id: nodes

            objectName: "tarsil-node-status-node-count"
            width: figures.widthOf(this)
            narrow: root.narrow
            icon: "dns"
            label: qsTrId("qualityNodes")
            value: root.status.nodeCount
        }

        NodeStatusStatTile {
            id: availability

            objectName: "tarsil-node-status-availability"
            width: figures.widthOf(this)
            narrow: root.narrow
            icon: "bolt"
            label: qsTrId("availabilityRate")
            value: root.status.availability === undefined ? "--" : qsTrId("percentValue").arg(root.status.availability)
        }
    }
}
