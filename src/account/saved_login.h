#pragma once

#include <QUrl>
#include <optional>

// What the login form is filled with.
struct LoginPrefill {
  QString email;
  QString password;
  bool operator==(const LoginPrefill &) const = default;
};

// What the user wants of the next start. Automatic login includes that he is remembered.
struct LoginChoices {
  bool rememberMe = false;
  bool autoLogin = false;
  bool operator==(const LoginChoices &) const = default;
};

// What suffices to sign in again without a password.
struct SavedSession {
  QUrl endpoint;
  QString token;
  QString authData;
  bool isAdmin = false;
  bool secure = false;
  bool operator==(const SavedSession &) const = default;
};

// What the program remembers of a login.
struct SavedLoginSnapshot {
  LoginPrefill prefill;  // empty unless the user is remembered
  LoginChoices choices;
  std::optional<SavedSession> session;
  bool storageError = false;  // a part can't be read or was never written to its end; then there is no session

  bool allowsAutomaticLogin() const { return choices.autoLogin && session; }
  bool hasSessionFor(const QString &email) const;
  SavedLoginSnapshot withoutSession() const;
  bool operator==(const SavedLoginSnapshot &) const = default;
};

bool isSameAccount(const QString &email, const QString &other);

// After a fault of the storage: what the user chose in this run still counts if it is for the same account.
SavedLoginSnapshot mergeAfterStorageError(const SavedLoginSnapshot &loaded, const SavedLoginSnapshot &current);
