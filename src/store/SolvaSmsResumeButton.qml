import QtQuick
import QtQuick.Layouts
import Tarsil.Store
import Tarsil.Widgets

// Goes on with a purchase that is open on this computer.
TonalButton {
    id: root

    required property string purchase
    required property SolvaSmsController sms

    objectName: "solva-sms-resume-" + purchase
    Layout.fillWidth: true
    Layout.maximumWidth: implicitWidth
    enabled: sms.free
    text: qsTrId("solvaSmsContinue")
    onClicked: sms.resume(purchase)
}
