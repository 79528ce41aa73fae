// An action that stands alone, without weight.
TextButton {
    outline: Theme.line
}
