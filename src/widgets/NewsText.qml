import Tarsil.Widgets

// A line that answers a press: it is said aloud, too.
AppText {
    id: root

    News { text: root.visible ? root.text : "" }
}
