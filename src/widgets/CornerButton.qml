// Adds or removes what it stands on: at the upper right corner, a little outside.
IconButton {
    anchors.top: parent?.top
    anchors.right: parent?.right
    anchors.margins: -8
    size: 24
    glyphSize: 20
    radius: size / 2
    ink: Theme.onPrimary
    fill: Theme.primary
}
