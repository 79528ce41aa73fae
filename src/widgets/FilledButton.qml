// What the page is for: one to a panel.
TextButton {
    ink: Theme.onPrimary
    fill: Theme.primary
}
