// Asks for one entry of a list.
TextInputDialog {
    maximumLines: 3
    cancellable: false
    submitLabel: qsTrId("confirm")
}
