import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

GalleryPage {
    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "AppTextField"
            use: "One line of text to fill in."

            AppTextField {
                Layout.fillWidth: true
                label: qsTrId("email")
                text: "name@example.com"
                focus: true
            }
            AppTextField {
                Layout.fillWidth: true
                placeholderText: qsTrId("search")
                error: qsTrId("emptyTip").arg(qsTrId("value"))
            }
        }

        Specimen {
            name: "PasswordField"
            use: "A secret to fill in."

            PasswordField {
                Layout.fillWidth: true
                label: qsTrId("password")
                text: "secret"
            }
        }
    }

    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "AppTextArea"
            use: "Text of several lines."

            AppTextArea {
                Layout.fillWidth: true
                label: qsTrId("content")
                text: qsTrId("advancedSettingsSubtitle") + " " + qsTrId("advancedSettingsSubtitle")
            }
        }
    }
}
