#pragma once

#include "local_secret_store.h"
#include "preferences.h"
#include "saved_login.h"

class StorageSteps;

// Keeps a login over the end of the program: the user's choices among the preferences, his password and the session in
// the secret store.
//
// A session is switched off before any part of it changes, and on once all of it is written. If the program ends in
// between, the next start finds none: never a half one, and never parts of two accounts.
class CredentialStore {
 public:
  CredentialStore(Preferences &preferences, LocalSecretStore &secrets)
      : m_preferences(preferences), m_secrets(secrets) {}

  // Never fails: what can't be read is left out.
  QCoro::Task<SavedLoginSnapshot> load();

  // These do all that can be done, and then throw the first XboardStorageException.

  // For a user who wants to be remembered. If the password is empty, the one that is saved for him stays.
  QCoro::Task<> save(LoginPrefill login, bool autoLogin, SavedSession session);
  QCoro::Task<> forget();
  QCoro::Task<> revokeSession();  // leaves what the form is filled with
  QCoro::Task<> disableAutoLogin();
  // The backend has given the session another token. Does nothing if another session is saved by now.
  QCoro::Task<> refreshToken(QString email, QString former, QString token);
  // The account has another password. The session stays as it is. Does nothing if somebody else is remembered by now.
  QCoro::Task<> changePassword(LoginPrefill login);

 private:
  QCoro::Task<SavedLoginSnapshot> loadNow();
  QCoro::Task<> saveNow(LoginPrefill login, bool autoLogin, SavedSession session, Wanted latest);
  QCoro::Task<> completeSave(QString email, bool autoLogin, SavedSession session, Wanted latest);
  QCoro::Task<> clearNow(Json changes, QStringList secrets);
  QCoro::Task<> disableAutoLoginNow();
  QCoro::Task<> refreshTokenNow(QString email, QString former, QString token, Wanted latest);
  QCoro::Task<> changePasswordNow(LoginPrefill login);
  Wanted beginChange();

  QCoro::Task<QString> readPassword(QString email, StorageSteps &steps);
  QCoro::Task<> takeOverFormerPassword(QString email, QString password, StorageSteps &steps);
  QCoro::Task<> writeCredentials(LoginPrefill login, StorageSteps &steps);
  QCoro::Task<std::optional<SavedSession>> readSession(QString email, StorageSteps &steps);
  QCoro::Task<> writeSecret(QString name, QString value);
  QCoro::Task<> removeSecret(QString name);

  QString rememberedEmail() const;

  Preferences &m_preferences;
  LocalSecretStore &m_secrets;
  SerialTaskQueue m_queue;
  StillWanted m_changes;  // of the session: the latest counts
  Wanted m_latestChange = m_changes.begin();
  // What was asked for holds in this run also if it couldn't be written.
  bool m_isSessionRevoked = false;
  bool m_isForgotten = false;
  Existence m_exists;
};
