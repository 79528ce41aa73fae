import Tarsil.Widgets

// Whether an order is paid.
StatusBadge {
    required property int status

    accent: [Theme.waiting, Theme.primary, Theme.outline, Theme.dark ? "#5CDB9B" : "#24A862"][status]
        ?? Theme.onSurfaceVariant
}
