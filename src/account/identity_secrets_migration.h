#pragma once

#include "former_key_store.h"
#include "local_secret_store.h"
#include "preferences.h"

// Takes the secrets of a former installation over, once. A move that was interrupted goes on at the next start.
class IdentitySecretsMigration {
 public:
  IdentitySecretsMigration(const AppPaths &paths, Preferences &preferences, LocalSecretStore &secrets,
                           const FormerKeyStore &former)
      : m_marker(paths.homeDirectoryPath() + "/.tarsil-identity-secrets-v2.json"),
        m_preferences(preferences),
        m_secrets(secrets),
        m_former(former) {}

  // Tells whether all is there that the saved login needs. If not, it's switched off, and the user signs in again.
  // Never fails.
  QCoro::Task<bool> run();

 private:
  QCoro::Task<bool> moveOnce();
  QCoro::Task<bool> move();
  QCoro::Task<QMap<QString, QString>> readFormerSecrets();
  QCoro::Task<bool> hasRequiredSecrets();
  QCoro::Task<bool> hasAnyOf(QStringList names);
  bool finish(bool hasRequired) const;

  const QString m_marker;
  Preferences &m_preferences;
  LocalSecretStore &m_secrets;
  const FormerKeyStore m_former;
};
