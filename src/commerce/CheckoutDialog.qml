import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Tarsil.Commerce
import Tarsil.Widgets

// A purchase, from the coupon to the paid order. Its head and its main action stay; what lies between them scrolls.
AppDialogFrame {
    id: root

    required property AppCheckoutController checkout
    readonly property string stage: checkout.stage
    readonly property var next: checkout.action
    readonly property int margin: width < 500 ? 18 : 28
    readonly property int room: Math.min(840, (window?.height ?? 0) - 40)

    objectName: "desktop-app-checkout-dialog"
    title: stage === "review" ? qsTrId("appCheckoutReviewTitle") : qsTrId("appCheckoutTitle")
    closePolicy: T.Popup.NoAutoClose  // Escape goes back first
    maximumWidth: 560
    height: Math.min(room, head.height + column.implicitHeight + foot.height)
    padding: 0
    bottomPadding: 0

    Connections {
        target: root.checkout

        function onCloseWanted(paid: bool) {
            root.answer(paid)
        }
    }

    view: FocusScope {
        id: page

        focus: true
        Keys.onEscapePressed: root.checkout.goBack()

        Connections {
            target: root

            function onStageChanged() {
                content.showStage()
                scroll.contentY = 0
                guard.restart()
                if (!action.activeFocus) page.forceActiveFocus()
            }
        }

        RowLayout {
            id: head

            x: root.margin - 10
            width: parent.width - 2 * x
            height: 62
            spacing: 4

            IconButton {
                objectName: "app-checkout-back"
                icon.name: "arrow_back"
                text: qsTrId("back")
                onClicked: root.checkout.goBack()
            }

            AppText {
                Layout.fillWidth: true
                text: root.title
                font: Theme.panelTitle
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: 14
                maximumLineCount: 1
            }

            IconButton {
                objectName: "app-checkout-close"
                icon.name: "close"
                text: qsTrId("closeAction")
                onClicked: root.answer(root.stage === "success")
            }
        }

        ScrollArea {
            id: scroll

            objectName: "app-checkout-" + root.stage + "-scroll"
            y: head.height
            width: parent.width
            height: parent.height - head.height - foot.height
            clip: true
            contentHeight: column.implicitHeight

            ColumnLayout {
                id: column

                x: root.margin
                width: parent.width - 2 * x
                spacing: 14

                Notice {
                    objectName: "app-checkout-feedback"
                    visible: text !== ""
                    text: root.checkout.error || root.checkout.notice
                    icon: root.checkout.error ? "error" : "info"
                    accent: root.checkout.error ? Theme.error : Theme.primary
                    Accessible.role: Accessible.AlertMessage
                    Accessible.name: text
                }

                ColumnLayout {
                    id: plan

                    visible: root.checkout.current && root.stage !== "success"
                    spacing: 2

                    AppText {
                        Layout.fillWidth: true
                        text: root.checkout.planName
                        font: Theme.textFont(20, 800)
                    }

                    AppText {
                        Layout.fillWidth: true
                        text: root.checkout.period
                        color: Theme.onSurfaceVariant
                    }
                }

                Loader {
                    id: content

                    function showStage() {
                        const name = ({ edit: "Edit", review: "Review", payment: "Payment", success: "Success" })[root.stage]
                        setSource("Checkout" + name + ".qml", { checkout: root.checkout })
                    }

                    Layout.fillWidth: true
                    active: root.checkout.current
                    visible: active
                    Component.onCompleted: showStage()
                    onLoaded: {
                        const payment = item as CheckoutPayment
                        if (payment) payment.room = Qt.binding(() =>
                            root.room - head.height - foot.height - plan.height - column.spacing)
                    }
                }
            }
        }

        Divider {
            y: head.height
            width: parent.width
            visible: !scroll.atYBeginning
        }

        Item {
            id: foot

            y: parent.height - height
            width: parent.width
            height: action.visible ? action.height + root.margin + 6 : root.margin

            Divider {
                width: parent.width
                visible: !scroll.atYEnd
            }

            GradientButton {
                id: action

                objectName: root.next.name
                x: root.margin
                y: 14
                width: parent.width - 2 * x
                visible: text !== ""
                enabled: root.next.enabled
                busy: root.next.waits
                text: root.next.text
                icon.name: objectName === "app-checkout-status" ? "refresh" : ""
                onClicked: root.checkout.act()
            }

            // The second click of a double click on "Review order" doesn't confirm the purchase.
            ClickGuard {
                id: guard

                anchors.fill: parent
            }
        }
    }
}
