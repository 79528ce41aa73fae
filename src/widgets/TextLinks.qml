pragma ComponentBehavior: Bound

import QtQuick
import Tarsil.Widgets

// The links of a text for who has no pointer: the keyboard comes to each, and it is read aloud as one. The lines of the
// text have a fixed height.
Repeater {
    id: root

    required property Text text

    signal chosen(address: string)

    // A text doesn't tell where its links stand, only whether there is one at some place. One that goes on in the next
    // line, or comes again, counts once.
    function find(): var {
        const links = []
        const width = text.text.includes("<a ") ? text.width : 0
        const height = text.contentHeight
        const line = text.lineHeight
        for (let y = 0; y < height; y += line) {
            for (let x = 3; x < width; x += 6) {
                const address = text.linkAt(x, y + line / 2)
                if (!address) continue
                const known = links.find(link => link.address === address)
                if (!known) links.push({ address: address, x: x - 3, y: y, width: 6 })
                else if (known.y === y) known.width = x + 3 - known.x
            }
        }
        return links
    }

    function wordsOf(address: string): string {
        return text.text.split(`<a href="${address}">`).slice(1).map(part => part.split("</a>")[0]).join("")
    }

    // The search takes its time in a long text, so it waits for the first key.
    model: KeyboardUse.current ? find() : []

    Rectangle {
        id: link

        required property var modelData
        readonly property string words: Accessible.stripHtml(root.wordsOf(modelData.address))

        objectName: "text-link"
        x: root.text.x + modelData.x
        y: root.text.y + modelData.y
        width: modelData.width
        height: root.text.lineHeight
        radius: 2
        color: "transparent"
        activeFocusOnTab: true
        Accessible.role: Accessible.Link
        Accessible.name: words
        Accessible.focusable: true
        Accessible.onPressAction: root.chosen(modelData.address)
        Keys.onPressed: event => {
            event.accepted = [Qt.Key_Return, Qt.Key_Enter, Qt.Key_Space].includes(event.key)
            if (event.accepted && !event.isAutoRepeat) root.chosen(modelData.address)
        }

        FocusRing { control: link }
    }
}
