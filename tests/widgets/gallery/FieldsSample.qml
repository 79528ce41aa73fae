import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

GalleryPage {
    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "AppTextField"
            use: "One line of text to fill in, with what belongs to it at both ends."

            AppTextField {
                Layout.fillWidth: true
                label: qsTrId("email")
                icon: "mail"
                text: "name@example.com"
                focus: true
            }
            AppTextField {
                Layout.fillWidth: true
                label: qsTrId("withdrawalAmount")
                prefix: "¥"
                suffix: "/ ¥128.00"
                text: "20"
            }
            AppTextField {
                objectName: "suggesting"
                Layout.fillWidth: true
                label: qsTrId("ruleTarget")
                suggestions: ["DIRECT", "REJECT", "Hong Kong 01", "Japan 02"]
            }
        }

        Specimen {
            name: "SearchField"
            use: "What a list is searched for."

            SearchField { Layout.fillWidth: true }
        }

        Specimen {
            name: "Layout.alignment: Qt.AlignBaseline"
            use: "Puts fields and buttons on one line, whatever stands above and below them."

            GridLayout {
                columns: Window.width < 700 ? 1 : 3
                columnSpacing: Theme.rowGap

                AppTextField {
                    objectName: "beside-1"
                    Layout.fillWidth: true
                    Layout.alignment: Qt.AlignBaseline
                    label: qsTrId("address")
                    text: "127.0.0.1"
                }
                AppTextField {
                    objectName: "beside-2"
                    Layout.fillWidth: true
                    Layout.alignment: Qt.AlignBaseline
                    placeholderText: qsTrId("port")
                    error: qsTrId("emptyTip").arg(qsTrId("port"))
                }
                TonalButton {
                    objectName: "beside-3"
                    Layout.alignment: Qt.AlignBaseline
                    text: qsTrId("add")
                }
            }
        }

        Specimen {
            name: "AppTextArea"
            use: "Text of several lines."

            AppTextArea {
                Layout.fillWidth: true
                label: qsTrId("content")
                minimumLines: 3
                text: qsTrId("advancedSettingsSubtitle")
            }
        }
    }

    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "Form"
            use: "Knows whether all fields are right, and tells the user from the first time that he wants to send it."
            spacing: Theme.panelGap

            Form {
                id: form

                fields: [mail, password, code]
            }

            AppTextField {
                id: mail

                objectName: "form-mail"
                Layout.fillWidth: true
                large: true
                label: qsTrId("email")
                icon: "mail"
                placeholderText: qsTrId("enterEmail")
                error: text.includes("@") ? "" : qsTrId("enterEmail")
            }
            PasswordField {
                id: password

                objectName: "form-password"
                Layout.fillWidth: true
                large: true
                label: qsTrId("password")
                icon: "lock"
                placeholderText: qsTrId("enterPassword")
                error: text ? "" : qsTrId("enterPassword")
            }
            AppTextField {
                id: code

                Layout.fillWidth: true
                large: true
                label: qsTrId("emailVerificationCode")
                icon: "verified_user"

                TonalButton { text: qsTrId("sendVerificationCode") }
            }
            FilledButton {
                objectName: "form-send"
                Layout.fillWidth: true
                text: qsTrId("login")
                onClicked: form.check()
            }
        }
    }
}
