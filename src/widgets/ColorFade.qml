import QtQuick

// Lets one colour change softly. While the whole theme fades, it would only lag behind.
Behavior {
    id: root

    property int duration: Theme.changeTime

    enabled: !Theme.fading

    ColorAnimation { duration: root.duration }
}
