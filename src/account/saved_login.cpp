#include "saved_login.h"

static const QString &firstFilled(const QString &text, const QString &other) { return text.isEmpty() ? other : text; }

bool isSameAccount(const QString &email, const QString &other) {
  return !email.trimmed().isEmpty() && email.trimmed().toLower() == other.trimmed().toLower();
}

bool SavedLoginSnapshot::hasSessionFor(const QString &email) const {
  return session && isSameAccount(prefill.email, email);
}

SavedLoginSnapshot SavedLoginSnapshot::withoutSession() const {
  return {.prefill = prefill, .choices = {.rememberMe = choices.rememberMe}, .storageError = storageError};
}

SavedLoginSnapshot mergeAfterStorageError(const SavedLoginSnapshot &loaded, const SavedLoginSnapshot &current) {
  SavedLoginSnapshot merged = loaded.withoutSession();
  merged.storageError = loaded.storageError || current.storageError;
  const auto &[email, password] = current.prefill;
  const bool isSame =
      current.choices.rememberMe && (loaded.prefill.email.isEmpty() || isSameAccount(loaded.prefill.email, email));
  if (!isSame) return merged;

  merged.choices.rememberMe = true;
  merged.prefill.email = firstFilled(loaded.prefill.email, email);
  merged.prefill.password = current.storageError ? firstFilled(password, loaded.prefill.password)
                                                 : firstFilled(loaded.prefill.password, password);
  return merged;
}
