import QtQuick
import QtQuick.Layouts
import Tarsil.Store
import Tarsil.Widgets

// For which service a number is wanted, from where, and how it is paid.
ColumnLayout {
    id: root

    required property SolvaSmsController sms

    spacing: 14

    Item {
        id: offer

        readonly property bool two: width >= 620 * Theme.scale
        readonly property real cell: two ? (width - 16) / 2 : width

        Layout.fillWidth: true
        implicitHeight: stock.y + stock.height

        DropDown {
            id: service

            objectName: "solva-sms-application"
            width: offer.cell
            enabled: root.sms.free && options.length > 0
            label: qsTrId("solvaSmsApplication")
            options: root.sms.applications
            value: root.sms.application
            onChosen: value => root.sms.application = value
        }

        DropDown {
            id: country

            objectName: "solva-sms-country"
            x: offer.width - width
            y: offer.two ? 0 : service.height + 14
            width: offer.cell
            enabled: root.sms.free && options.length > 0
            label: qsTrId("solvaSmsCountry")
            options: root.sms.countries
            value: root.sms.country
            onChosen: value => root.sms.country = value
        }

        NewsText {
            id: stock

            x: country.x
            y: country.y + country.height + 5
            width: offer.cell
            text: root.sms.stock
            font: Theme.bodySmall
            color: Theme.onSurfaceVariant
        }
    }

    ChoiceChips {
        Layout.fillWidth: true
        enabled: root.sms.free
        options: root.sms.methods
        value: root.sms.method
        onChosen: value => root.sms.method = value
    }

    AppTextField {
        objectName: "solva-sms-remark"
        Layout.fillWidth: true
        enabled: root.sms.free
        label: qsTrId("solvaRemark")
        text: root.sms.remark
        maximumLength: 500
        onTextChanged: root.sms.remark = text
    }

    FilledButton {
        objectName: "solva-sms-review"
        Layout.fillWidth: true
        Layout.topMargin: 8
        large: true
        enabled: root.sms.complete && root.sms.free || busy
        busy: root.sms.doing === "review"
        text: qsTrId("solvaReviewOrder")
        onClicked: root.sms.review()
    }
}
