// What stands in place of an empty list on a page of its own: a picture and a few words, a little above the middle.
StatusView {
    required property string message

    title: message
    share: 0.375
}
