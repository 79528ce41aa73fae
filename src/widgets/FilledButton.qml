// What the page is for: one to a panel.
TextButton {
    // On a large ground the dark theme's pale colour would outshine the page.
    readonly property bool deep: large && Theme.dark && !dangerous

    ink: dangerous ? Theme.onError : deep ? Theme.onPrimaryContainer : Theme.onPrimary
    fill: dangerous ? Theme.error : deep ? Theme.primaryContainer : Theme.primary
}
