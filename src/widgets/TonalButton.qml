// An action that matters, beside the main one.
TextButton {
    ink: Theme.primary
    fill: Theme.secondaryContainer
}
