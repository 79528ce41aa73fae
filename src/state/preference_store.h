#pragma once

#include "chain_proxy_passwords.h"
#include "deployment_settings.h"
#include "preferences.h"

struct Config;

// The configuration among the preferences, and what belongs to it. Every failure is a PreferenceStorageException.
class PreferenceStore {
 public:
  PreferenceStore(Preferences &preferences, LocalSecretStore &secrets, DeploymentSettings deployment)
      : m_preferences(preferences), m_passwords(secrets), m_deployment(std::move(deployment)) {}

  // JSON objects are kept as texts. None if there is none under the key.
  std::optional<Json> readJsonObject(const QString &key) const;
  std::optional<Json> readConfigMap() const { return readJsonObject("config"); }
  std::optional<Json> readLegacyCoreConfig() const { return readJsonObject("clash_config"); }
  int readDataVersion() const;
  bool isDesktopPortMigrated() const;

  // Several keys at once; null removes one.
  QCoro::Task<> write(Json changes);

  // Saves run one after another, in the order of the calls. Other keys may change in the same write.
  QCoro::Task<> saveConfig(Config config, Json otherChanges = Json::object());

  // Ends when all that was to be written so far is on the disk, or has failed.
  QCoro::Task<> pendingWrites();

  // The configuration as it was read has no passwords of chain proxies.
  QCoro::Task<Config> withPasswords(Config config);

 private:
  QCoro::Task<> saveNow(Config config, Json otherChanges);

  Preferences &m_preferences;
  ChainProxyPasswords m_passwords;
  DeploymentSettings m_deployment;
  SerialTaskQueue m_saves;
  Existence m_exists;
};
