import QtQuick
import QtQuick.Layouts
import Tarsil.Widgets

GalleryPage {
    id: page

    property var rates: Array.from({ length: 60 }, (_, i) => 40 + 30 * Math.sin(i / 4) + 14 * Math.sin(i * 1.7))

    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "MetricGraph"
            use: "The course of a rate."

            MetricGraph {
                Layout.fillWidth: true
                implicitHeight: 48
                color: Theme.blue
                baseColor: Theme.outlineVariant
                values: page.rates
            }
            MetricGraph {
                Layout.fillWidth: true
                implicitHeight: 24
                color: Theme.green
                baseColor: Theme.outlineVariant
                values: [0, 0, 0, 0]
            }
            TextButton {
                text: qsTrId("refreshNodes")
                icon.name: "refresh"
                onClicked: page.rates = [...page.rates.slice(1), 90 * Math.random()]
            }
        }

        Specimen {
            name: "LatencyScale"
            use: "The place of a latency."

            LatencyScale { Layout.fillWidth: true; latency: 38; color: Theme.good }
            LatencyScale { Layout.fillWidth: true; latency: -1; color: Theme.error }
        }

        Specimen {
            name: "QrCode"
            use: "A text for cameras."

            QrCode { id: code; text: "https://example.com/pay?order=TS20260112093015&amount=6800" }
            CopyButton { content: code.text }
        }
    }

    Panel {
        Layout.alignment: Qt.AlignTop

        Specimen {
            name: "HtmlView"
            use: "A text that the operator wrote as HTML."

            HtmlView {
                Layout.fillWidth: true
                base: "https://example.com/"
                size: 15
                html: "<h2>Maintenance</h2><p>On <b>Sunday</b> from 3 to 5 the nodes in <i>Japan</i> rest. See <a href='/news'>the news</a>.</p>"
                      + "<ul><li>Hong Kong goes on</li><li>So does Singapore, and all that lies behind it as far as one can see</li></ul>"
                      + "<blockquote><p>Your plan is prolonged by one day.</p><p>Thank you for your patience.</p></blockquote>"
                      + "<ol><li>Open the program</li><li>Choose a node</li></ol><p>日本のノードは日曜日に休止します。</p>"
            }
        }

        Specimen {
            name: "ShieldMark, BrandBackground"
            use: "The brand."

            BrandBackground {
                Layout.fillWidth: true
                implicitHeight: 260
                clip: true
                dark: Theme.dark
                source: Qt.point(width / 2, height / 2)
                sourceSize: 96

                ShieldMark {
                    anchors.centerIn: parent
                    width: 96
                    height: 96
                    stroke: 1.3
                    color: "#ffc342"
                }
            }
        }
    }
}
