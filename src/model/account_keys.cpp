#include "account_keys.h"

#include <QCryptographicHash>
#include <algorithm>
#include <stdexcept>

namespace {

QString hashUnder(const QString &purpose, const QString &text) { return sha256Hex(purpose + QChar(0) + text); }

QString normalised(const QString &text) { return text.trimmed().toLower(); }

}  // namespace

QString sha256Hex(const QString &text) {
  return QString::fromLatin1(QCryptographicHash::hash(text.toUtf8(), QCryptographicHash::Sha256).toHex());
}

std::optional<QString> hashAccountRulesKey(const QString &account) {
  const QString text = normalised(account);
  if (text.isEmpty()) return std::nullopt;
  return hashUnder("tarsil.local-account-rules.v1", text);
}

std::optional<QString> validAccountRulesKey(const QString &key) {
  const auto isDigit = [](QChar c) { return (c >= u'0' && c <= u'9') || (c >= u'a' && c <= u'f'); };
  if (key.size() != 64 || !std::all_of(key.begin(), key.end(), isDigit)) return std::nullopt;
  return key;
}

std::optional<QString> deriveReminderAccountKey(const QString &email, const QString &rulesKey, const QString &uuid) {
  const QString purpose = "tarsil.subscription-entry-reminder.account.v1";
  if (const auto key = hashAccountRulesKey(email)) return hashUnder(purpose, "account:" + *key);
  if (const auto key = validAccountRulesKey(rulesKey)) return hashUnder(purpose, "account:" + *key);
  if (const QString id = normalised(uuid); !id.isEmpty()) return hashUnder(purpose, "uuid:" + id);
  return std::nullopt;
}

QString reminderDisabledKey(const QString &reminderAccountKey) {
  const QString key = reminderAccountKey.trimmed();
  if (key.isEmpty()) throw std::invalid_argument("subscription_entry_reminder_account_key_missing");
  const QString preference = "xboard.subscription_entry_reminder.disabled.";
  return preference + hashUnder(preference, key);
}
