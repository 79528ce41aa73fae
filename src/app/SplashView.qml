import QtQuick
import Tarsil.App
import Tarsil.Model
import Tarsil.Widgets

// Seen only while the start takes long. The user's theme isn't loaded yet, so it has colours of its own.
Rectangle {
    id: root

    required property Startup startup
    readonly property bool dark: systemPalette.window.hslLightness < 0.5

    anchors.fill: parent
    color: colors.surface

    ThemeColors {
        id: colors

        dark: root.dark
        seed: root.dark ? "#40b8f2" : "#0787c9"
        variant: ColorSchemes.SchemeVariant.tonalSpot
    }

    SystemPalette { id: systemPalette }

    Column {
        anchors.centerIn: parent

        Rectangle {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 72
            height: 72
            radius: 36
            color: colors.primaryContainer

            ShieldMark {
                anchors.centerIn: parent
                width: 38
                height: 38
                color: colors.onPrimaryContainer
            }
        }

        Gap { height: 24 }

        Text {
            anchors.horizontalCenter: parent.horizontalCenter
            text: qsTrId("brandName")
            color: colors.onSurface
            font.pixelSize: 24
            font.weight: 800
        }

        Gap { height: 18 }

        ProgressArc {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 26
            height: 26
            share: 0.28
            color: colors.primary

            RotationAnimator on rotation {
                loops: Animation.Infinite
                from: 0
                to: 360
                duration: 1200
            }
        }

        Gap { height: 14 }

        Text {
            objectName: "startup-status"
            anchors.horizontalCenter: parent.horizontalCenter
            text: root.startup.status
            color: colors.onSurfaceVariant
            font.pixelSize: 14
        }
    }

    component Gap: Item { width: 1 }
}
