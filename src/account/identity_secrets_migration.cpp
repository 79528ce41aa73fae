#include "identity_secrets_migration.h"

#include <QRegularExpression>

#include "app_log.h"
#include "failure_type.h"
#include "login_keys.h"
#include "read_file.h"
#include "replace_file.h"

static const QStringList identitySecrets{secret::token, secret::authData, secret::formerPassword, secret::credentials,
                                         secret::deviceSeed};

static bool isToBeMoved(const QString &name) {
  static const QRegularExpression deviceRecord("\\Asubscription_v2\\.credential\\.[a-f0-9]{64}\\z");
  return identitySecrets.contains(name) || deviceRecord.match(name).hasMatch();
}

// How far a move has come.
static QByteArray markerText(const char *state, bool requiresLogin) {
  return dumpJson({{"version", 2}, {"state", state}, {"requiresLogin", requiresLogin}});
}

// Of each list one is needed for the login that the preferences tell of.
static QList<QStringList> requiredSecrets(const Preferences &preferences) {
  const auto isOn = [&](const char *key, bool otherwise) { return preferences.read<bool>(key).value_or(otherwise); };
  const bool isRemembered = isOn(preference::rememberMe, false) && !isOn(preference::forgetRequested, false);
  QList<QStringList> required;
  if (isRemembered && isOn(preference::credentialsEnabled, true))
    required << QStringList{secret::credentials, secret::formerPassword};
  if (isRemembered && isOn(preference::sessionEnabled, true) && preferences.read<QString>(preference::endpoint))
    required << QStringList{secret::token} << QStringList{secret::authData};
  if (isOn(preference::secure, false)) required << QStringList{secret::deviceSeed};
  return required;
}

QCoro::Task<bool> IdentitySecretsMigration::run() {
  const auto moved = co_await outcomeOf(moveOnce());
  if (moved.value == true) co_return true;
  if (moved.failure) appLog("take over former secrets failed: " + failureText(moved.failure), LogLevel::warning);
  const Json switchedOff{{preference::autoLogin, false},
                         {preference::offlineMode, false},
                         {preference::sessionEnabled, false},
                         {preference::credentialsEnabled, false}};
  co_await outcomeOf(m_preferences.change(switchedOff));
  co_return false;
}

QCoro::Task<bool> IdentitySecretsMigration::moveOnce() {
  const auto marker = readFile(m_marker);
  if (!marker || marker == markerText("pending", false)) co_return co_await move();
  if (marker == markerText("complete", false)) co_return true;
  if (marker == markerText("complete", true)) co_return co_await hasRequiredSecrets();
  co_return finish(false);  // a damaged one
}

QCoro::Task<bool> IdentitySecretsMigration::move() {
  if (co_await hasAnyOf(identitySecrets) && co_await hasRequiredSecrets()) co_return finish(true);
  replaceFile(m_marker, markerText("pending", false));
  const auto former = co_await outcomeOf(readFormerSecrets());
  if (former.failure) co_return finish(false);
  for (auto secret = former.value->begin(); secret != former.value->end(); ++secret) {
    co_await m_secrets.write(secret.key(), secret.value());
    if (co_await m_secrets.read(secret.key()) != secret.value()) co_return false;  // the next start tries again
  }
  co_return finish(co_await hasRequiredSecrets());
}

bool IdentitySecretsMigration::finish(bool hasRequired) const {
  replaceFile(m_marker, markerText("complete", !hasRequired));
  return hasRequired;
}

// Only what is missing here, since the system may ask the user about each.
QCoro::Task<QMap<QString, QString>> IdentitySecretsMigration::readFormerSecrets() {
  QMap<QString, QString> secrets;
  const QStringList names = co_await m_former.names();
  for (const QString &name : names) {
    if (!isToBeMoved(name) || co_await m_secrets.read(name)) continue;
    if (const auto value = co_await m_former.read(name)) secrets[name] = *value;
  }
  co_return secrets;
}

QCoro::Task<bool> IdentitySecretsMigration::hasRequiredSecrets() {
  for (const QStringList &names : requiredSecrets(m_preferences))
    if (!co_await hasAnyOf(names)) co_return false;
  co_return true;
}

QCoro::Task<bool> IdentitySecretsMigration::hasAnyOf(QStringList names) {
  for (const QString &name : names)
    if (!(co_await m_secrets.read(name)).value_or(QString()).isEmpty()) co_return true;
  co_return false;
}
