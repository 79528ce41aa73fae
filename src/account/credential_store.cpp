#include "credential_store.h"

#include "app_log.h"
#include "endpoint.h"
#include "login_keys.h"
#include "storage_steps.h"

namespace {

constexpr int presentVersion = 2;

Json sessionOff() { return {{preference::sessionEnabled, false}, {preference::autoLogin, false}}; }

// The password is of use to this account alone.
QCoro::Task<QString> passwordIn(QString credentials, QString email) {
  const Json stored = parseJson(credentials.toUtf8());
  const Json account = stored.is_object() ? stored.value("email", Json()) : Json();
  const Json password = stored.is_object() ? stored.value("password", Json()) : Json();
  if (!account.is_string() || !(password.is_string() || password.is_null()))
    throw XboardStorageException("decode_credentials", "invalid_format");
  const bool isOurs = password.is_string() && isSameAccount(jsonToText(account), email);
  co_return isOurs ? jsonToText(password) : QString();
}

}  // namespace

QString CredentialStore::rememberedEmail() const {
  const bool isRemembered = !m_isForgotten && !m_preferences.readOr(preference::forgetRequested, false) &&
                            m_preferences.readOr(preference::rememberMe, false);
  return isRemembered ? m_preferences.readOr(preference::email, QString()).trimmed() : QString();
}

// Reading

QCoro::Task<SavedLoginSnapshot> CredentialStore::load() {
  const auto loaded = co_await outcomeOf(m_queue.run([this] { return loadNow(); }));
  co_return loaded.value.value_or(SavedLoginSnapshot{.storageError = true});
}

QCoro::Task<SavedLoginSnapshot> CredentialStore::loadNow() {
  StorageSteps steps(m_exists);
  SavedLoginSnapshot login;
  login.prefill.email = rememberedEmail();
  login.choices.rememberMe = !login.prefill.email.isEmpty();
  if (login.choices.rememberMe) {
    login.prefill.password = co_await readPassword(login.prefill.email, steps);
    login.session = co_await readSession(login.prefill.email, steps);
  }
  login.storageError = steps.haveFailed() || m_preferences.readOr(preference::cleanupPending, false) ||
                       m_preferences.readOr(preference::savePending, false);
  if (login.storageError) login.session.reset();
  login.choices.autoLogin = login.session && m_preferences.readOr(preference::autoLogin, false);
  diagEvent("credentials_load", {{"has_error", login.storageError},
                                 {"remember_me", login.choices.rememberMe},
                                 {"auto_login", login.choices.autoLogin},
                                 {"has_password", !login.prefill.password.isEmpty()},
                                 {"has_session", login.session.has_value()}});
  co_return login;
}

QCoro::Task<QString> CredentialStore::readPassword(QString email, StorageSteps &steps) {
  if (!m_preferences.readOr(preference::credentialsEnabled, true)) co_return {};
  const auto stored = co_await steps.run("read_credentials", m_secrets.read(secret::credentials));
  if (!stored) co_return {};
  if (*stored) co_return (co_await steps.run("decode_credentials", passwordIn(**stored, email))).value_or(QString());

  if (m_preferences.readOr(preference::credentialsVersion, 0) == presentVersion) co_return {};
  const auto former = co_await steps.run("read_legacy_password", m_secrets.read(secret::formerPassword));
  const QString password = former ? former->value_or(QString()) : QString();
  if (!password.isEmpty()) co_await takeOverFormerPassword(email, password, steps);
  co_return password;
}

QCoro::Task<> CredentialStore::takeOverFormerPassword(QString email, QString password, StorageSteps &steps) {
  const Json credentials{{"email", email}, {"password", password}};
  const Json changes{{preference::credentialsVersion, presentVersion}, {preference::credentialsEnabled, true}};
  if (co_await steps.run("migrate_credentials", writeSecret(secret::credentials, dumpJson(credentials))) &&
      co_await steps.run("migrate_credentials", m_preferences.change(changes)))
    co_await steps.run("delete_legacy_password", removeSecret(secret::formerPassword));
}

QCoro::Task<std::optional<SavedSession>> CredentialStore::readSession(QString email, StorageSteps &steps) {
  const QUrl endpoint(m_preferences.readOr(preference::endpoint, QString()));
  const bool isUsable = !m_isSessionRevoked && m_preferences.readOr(preference::sessionEnabled, true) &&
                        isUsableEndpoint(endpoint) &&
                        isSameAccount(m_preferences.readOr(preference::sessionAccount, email), email);
  if (!isUsable) co_return {};
  const auto token = co_await steps.run("read_token", m_secrets.read(secret::token));
  const auto authData = co_await steps.run("read_auth_data", m_secrets.read(secret::authData));
  const SavedSession session{.endpoint = endpoint,
                             .token = token ? token->value_or(QString()).trimmed() : QString(),
                             .authData = authData ? authData->value_or(QString()).trimmed() : QString(),
                             .isAdmin = m_preferences.readOr(preference::isAdmin, false),
                             .secure = m_preferences.readOr(preference::secure, false)};
  if (session.token.isEmpty() || session.authData.isEmpty()) co_return {};
  co_return session;
}

// Changing

Wanted CredentialStore::beginChange() {
  m_isSessionRevoked = true;
  return m_latestChange = m_changes.begin();
}

QCoro::Task<> CredentialStore::save(LoginPrefill login, bool autoLogin, SavedSession session) {
  m_isForgotten = false;
  const Wanted latest = beginChange();
  return m_queue.run([=, this] { return saveNow(login, autoLogin, session, latest); });
}

QCoro::Task<> CredentialStore::saveNow(LoginPrefill login, bool autoLogin, SavedSession session, Wanted latest) {
  StorageSteps steps(m_exists);
  login.email = login.email.trimmed();
  if (login.password.isEmpty() && isSameAccount(rememberedEmail(), login.email))
    login.password = co_await readPassword(login.email, steps);
  const bool isPasswordKnown = !steps.haveFailed();  // otherwise what is stored may still be right
  diagEvent("credentials_save_requested", {{"auto_login", autoLogin}, {"has_password", !login.password.isEmpty()}});

  Json begun = sessionOff();
  begun.update({{preference::savePending, true},
                {preference::email, login.email},
                {preference::rememberMe, true},
                {preference::forgetRequested, false}});
  if (isPasswordKnown)
    begun.update({{preference::credentialsEnabled, true}, {preference::credentialsVersion, presentVersion}});
  // If this fails, the former login is still whole, and stays so.
  if (!co_await steps.run("mark_save_pending", m_preferences.change(begun))) steps.throwFirstFailure();

  if (isPasswordKnown) co_await writeCredentials(login, steps);
  co_await steps.run("write_token", writeSecret(secret::token, session.token));
  co_await steps.run("write_auth_data", writeSecret(secret::authData, session.authData));
  if (!steps.haveFailed()) co_await steps.run("enable_session", completeSave(login.email, autoLogin, session, latest));
  diagEvent("credentials_save_completed", {{"has_error", steps.haveFailed()}});
  steps.throwFirstFailure();
}

QCoro::Task<> CredentialStore::writeCredentials(LoginPrefill login, StorageSteps &steps) {
  const Json credentials{{"email", login.email}, {"password", login.password}};
  const auto written = co_await steps.run("write_credentials", writeSecret(secret::credentials, dumpJson(credentials)));
  if (written) co_await steps.run("delete_legacy_password", removeSecret(secret::formerPassword));
}

QCoro::Task<> CredentialStore::completeSave(QString email, bool autoLogin, SavedSession session, Wanted latest) {
  if (!latest()) throw XboardStorageException("save", "superseded");
  const Json completed{
      {preference::sessionAccount, email},    {preference::endpoint, session.endpoint.toString(QUrl::FullyEncoded)},
      {preference::isAdmin, session.isAdmin}, {preference::secure, session.secure},
      {preference::cleanupPending, false},    {preference::savePending, false},
      {preference::sessionEnabled, true},     {preference::autoLogin, autoLogin}};
  co_await whileWanted(m_exists, m_preferences.change(completed));
  if (latest()) m_isSessionRevoked = false;
}

QCoro::Task<> CredentialStore::forget() {
  m_isForgotten = true;
  beginChange();
  const Json changes{{preference::forgetRequested, true},
                     {preference::rememberMe, false},
                     {preference::credentialsEnabled, false},
                     {preference::credentialsVersion, presentVersion},
                     {preference::email, nullptr},
                     {preference::savePending, false}};
  const QStringList secrets{secret::token, secret::authData, secret::credentials, secret::formerPassword};
  return m_queue.run([=, this] { return clearNow(changes, secrets); });
}

QCoro::Task<> CredentialStore::revokeSession() {
  beginChange();
  return m_queue.run([this] { return clearNow(Json::object(), {secret::token, secret::authData}); });
}

QCoro::Task<> CredentialStore::clearNow(Json changes, QStringList secrets) {
  StorageSteps steps(m_exists);
  changes.update(sessionOff());
  changes.update({{preference::endpoint, nullptr},
                  {preference::sessionAccount, nullptr},
                  {preference::isAdmin, nullptr},
                  {preference::secure, nullptr}});
  co_await steps.run("disable_session", m_preferences.change(changes));
  for (const QString &name : secrets) co_await steps.run("revoke_session_secret", removeSecret(name));
  const Json result{{preference::cleanupPending, steps.haveFailed()}};
  co_await steps.run("record_cleanup_result", m_preferences.change(result));
  steps.throwFirstFailure();
}

QCoro::Task<> CredentialStore::disableAutoLogin() {
  return m_queue.run([this] { return disableAutoLoginNow(); });
}

QCoro::Task<> CredentialStore::disableAutoLoginNow() {
  StorageSteps steps(m_exists);
  co_await steps.run("disable_auto_login", m_preferences.write(preference::autoLogin, false));
  steps.throwFirstFailure();
}

QCoro::Task<> CredentialStore::refreshToken(QString email, QString former, QString token) {
  return m_queue.run([=, this, latest = m_latestChange] { return refreshTokenNow(email, former, token, latest); });
}

QCoro::Task<> CredentialStore::refreshTokenNow(QString email, QString former, QString token, Wanted latest) {
  const SavedLoginSnapshot saved = co_await whileWanted(m_exists, loadNow());
  if (!latest() || !saved.hasSessionFor(email) || saved.session->token != former) {
    diagEvent("credentials_token_refresh_skipped", {{"reason", "session_changed"}});
    co_return;
  }
  StorageSteps steps(m_exists);
  if (!co_await steps.run("refresh_token", writeSecret(secret::token, token))) {
    m_isSessionRevoked = true;
    co_await steps.run("disable_session", m_preferences.change(sessionOff()));
  }
  steps.throwFirstFailure();
}

QCoro::Task<> CredentialStore::changePassword(LoginPrefill login) {
  return m_queue.run([=, this] { return changePasswordNow(login); });
}

QCoro::Task<> CredentialStore::changePasswordNow(LoginPrefill login) {
  if (!isSameAccount(rememberedEmail(), login.email)) co_return;
  StorageSteps steps(m_exists);
  co_await writeCredentials(login, steps);
  // Rather none than the former one, which would be refused at the next login.
  if (steps.haveFailed()) co_await steps.run("delete_credentials", removeSecret(secret::credentials));
  steps.throwFirstFailure();
}

QCoro::Task<> CredentialStore::writeSecret(QString name, QString value) {
  co_await whileWanted(m_exists, m_secrets.write(name, value));
  if (co_await m_secrets.read(name) != value) throw XboardStorageException("verify_write", "readback_mismatch");
}

QCoro::Task<> CredentialStore::removeSecret(QString name) {
  co_await whileWanted(m_exists, m_secrets.remove(name));
  if (co_await m_secrets.read(name)) throw XboardStorageException("verify_delete", "readback_mismatch");
}
