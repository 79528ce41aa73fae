import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

// Below a code that somebody pays by, until his payment is known.
RowLayout {
    Layout.alignment: Qt.AlignHCenter
    spacing: 8

    ProgressRing {
        implicitWidth: 16
        implicitHeight: 16
    }

    AppText {
        text: qsTrId("waitingForPayment")
        font: Theme.textFont(14, 600)
    }
}
