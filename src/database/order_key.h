#pragma once

#include <QStringList>
#include <optional>

// Order keys give rows of the database their place in a list: sorted as plain text, code unit by code unit, the rows
// stand in order. Between any two keys there is room for another, so that a row moves without touching its neighbours.

// A key after the first and before the second; none stands for the list's end on that side. Throws
// std::invalid_argument for keys that can't have come from here or stand in the wrong order.
QString orderKeyBetween(const std::optional<QString> &first, const std::optional<QString> &second);

// Keys for a whole list: a0, a1, a2, …
QStringList generateOrderKeys(qsizetype count);
