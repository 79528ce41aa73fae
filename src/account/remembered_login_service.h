#pragma once

#include "credential_store.h"
#include "provider.h"

// What is remembered of the login, as the login page shows it. It changes at once with what the user does, and what is
// stored follows: the tasks tell whether that went well.
class RememberedLoginService {
 public:
  explicit RememberedLoginService(CredentialStore &store) : m_store(store) {}

  Provider<SavedLoginSnapshot> snapshotProvider;

  QCoro::Task<SavedLoginSnapshot> load();
  // A later change ends it with a SupersededRequest.
  QCoro::Task<bool> save(LoginPrefill login, LoginChoices choices, SavedSession session);
  QCoro::Task<> changePassword(QString password);
  QCoro::Task<bool> forget();
  QCoro::Task<bool> disableAutoLogin();
  // What the form is filled with remains.
  QCoro::Task<bool> invalidateSession();  // that the backend refuses
  QCoro::Task<bool> leaveSession();       // at a sign-out

 private:
  Wanted changeTo(const SavedLoginSnapshot &snapshot);
  QCoro::Task<bool> follow(QString operation, QCoro::Task<> change, QString result);
  void logSnapshot(const QString &event) const;

  CredentialStore &m_store;
  StillWanted m_changes;  // the latest counts
  Wanted m_latest = m_changes.begin();
  Existence m_exists;
};
