import QtQuick

// A row that opens a page, and tells what that was left with.
SettingsListItem {
    id: root

    required property PageStack pages
    required property Component page
    property var properties: ({})

    signal closed(value: var)

    onClicked: pages.open(page, properties, value => root.closed(value))
}
