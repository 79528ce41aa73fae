#include "remembered_login_service.h"

#include "app_log.h"
#include "event_references.h"
#include "failure_type.h"

static void logFailure(const QString &operation, const std::exception_ptr &failure) {
  diagEvent("auth.credentials." + operation + ".failed", {{"error_type", failureType(failure)}});
}

void RememberedLoginService::logSnapshot(const QString &event) const {
  const SavedLoginSnapshot &login = snapshotProvider.read();
  diagEvent("auth.credentials." + event, {{"remember_requested", login.choices.rememberMe},
                                          {"auto_login_enabled", login.choices.autoLogin},
                                          {"email_present", !login.prefill.email.isEmpty()},
                                          {"password_present", !login.prefill.password.isEmpty()},
                                          {"storage_error", login.storageError}});
}

Wanted RememberedLoginService::changeTo(const SavedLoginSnapshot &snapshot) {
  snapshotProvider.set(snapshot);
  return m_latest = m_changes.begin();
}

QCoro::Task<SavedLoginSnapshot> RememberedLoginService::load() {
  const Wanted latest = m_latest;
  const SavedLoginSnapshot loaded = co_await whileWanted(m_exists, m_store.load());
  if (latest())
    snapshotProvider.set(loaded.storageError ? mergeAfterStorageError(loaded, snapshotProvider.read()) : loaded);
  logSnapshot("loaded");
  co_return snapshotProvider.read();
}

QCoro::Task<bool> RememberedLoginService::save(LoginPrefill login, LoginChoices choices, SavedSession session) {
  diagEvent("auth.credentials.save.requested", {{"account_ref", shortDigestRef(login.email)},
                                                {"remember_requested", choices.rememberMe},
                                                {"auto_login_requested", choices.autoLogin},
                                                {"password_provided", !login.password.isEmpty()}});
  if (!choices.rememberMe) co_return co_await forget();

  const LoginPrefill former = snapshotProvider.read().prefill;
  const bool keepsPassword = login.password.isEmpty() && isSameAccount(former.email, login.email);
  const LoginPrefill shown{login.email.trimmed(), keepsPassword ? former.password : login.password};
  const Wanted latest = changeTo({.prefill = shown, .choices = {.rememberMe = true}});

  const auto saved = co_await whileWanted(latest, outcomeOf(m_store.save(login, choices.autoLogin, session)));
  if (saved.failure) {
    snapshotProvider.update([](SavedLoginSnapshot &snapshot) { snapshot.storageError = true; });
    logFailure("save", saved.failure);
    co_return false;
  }
  const SavedLoginSnapshot stored = co_await whileWanted(latest, m_store.load());
  snapshotProvider.set(stored);
  logSnapshot("save.verified");
  co_return !stored.storageError;
}

QCoro::Task<> RememberedLoginService::changePassword(QString password) {
  SavedLoginSnapshot login = snapshotProvider.read();
  login.prefill.password = password;
  changeTo(login);
  co_await follow("change_password", m_store.changePassword(login.prefill), "password.changed");
}

QCoro::Task<bool> RememberedLoginService::forget() {
  changeTo({});
  return follow("forget", m_store.forget(), "forget.completed");
}

QCoro::Task<bool> RememberedLoginService::disableAutoLogin() {
  SavedLoginSnapshot login = snapshotProvider.read();
  login.choices.autoLogin = false;
  changeTo(login);
  return follow("disable_auto_login", m_store.disableAutoLogin(), "auto_login.disabled");
}

QCoro::Task<bool> RememberedLoginService::invalidateSession() {
  changeTo(snapshotProvider.read().withoutSession());
  return follow("invalidate_session", m_store.revokeSession(), "session.invalidated");
}

QCoro::Task<bool> RememberedLoginService::leaveSession() {
  changeTo(snapshotProvider.read().withoutSession());
  return follow("logout", m_store.revokeSession(), "logout.prefill");
}

QCoro::Task<bool> RememberedLoginService::follow(QString operation, QCoro::Task<> change, QString result) {
  const auto changed = co_await whileWanted(m_exists, outcomeOf(std::move(change)));
  if (changed.failure)
    logFailure(operation, changed.failure);
  else
    logSnapshot(result);
  co_return !changed.failure;
}
