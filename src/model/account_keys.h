#pragma once

#include <QString>
#include <optional>

// Keys under which data is kept for an account without its e-mail standing there in clear.

// 64 lower-case hexadecimal digits.
QString sha256Hex(const QString &text);

// The key that binds local rules to an account; none for a blank text.
std::optional<QString> hashAccountRulesKey(const QString &account);
// The key itself if it has the right form.
std::optional<QString> validAccountRulesKey(const QString &key);

// The key for the subscription reminder, from the first of e-mail, rules key and UUID that is known.
std::optional<QString> deriveReminderAccountKey(const QString &email, const QString &rulesKey, const QString &uuid);
// The preference that says that this account wants no reminder.
QString reminderDisabledKey(const QString &reminderAccountKey);
