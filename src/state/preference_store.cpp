#include "preference_store.h"

#include "stored_config.h"

std::optional<Json> PreferenceStore::readJsonObject(const QString &key) const {
  try {
    const auto text = m_preferences.read<QString>(key);
    if (!text) return {};
    Json object = parseJson(text->toUtf8());
    if (!object.is_object()) throw FormatError("Expected a configuration object");
    return object;
  } catch (const std::exception &) {
    throw preferenceFailure("decode", std::current_exception());
  }
}

int PreferenceStore::readDataVersion() const {
  try {
    return m_preferences.read<int>("version").value_or(0);
  } catch (const std::exception &) {
    throw preferenceFailure("read", std::current_exception());
  }
}

bool PreferenceStore::isDesktopPortMigrated() const {
  return m_preferences.read<AnyJson>("tarsil.desktop_mixed_port_v1") == AnyJson{true};
}

QCoro::Task<> PreferenceStore::write(Json changes) {
  try {
    co_await m_preferences.change(std::move(changes));
  } catch (const std::exception &) {
    throw preferenceFailure("write", std::current_exception());
  }
}

QCoro::Task<> PreferenceStore::saveConfig(Config config, Json otherChanges) {
  return m_saves.run([=, this] { return saveNow(config, otherChanges); });
}

// The text doesn't hold the passwords. If they can't be stored, the other settings still are, unless that would erase
// the passwords from the only place where they stand.
QCoro::Task<> PreferenceStore::saveNow(Config config, Json otherChanges) {
  QList<ChainProxyConfig> &proxies = config.appSettingProps.chainProxies;
  auto passwords = co_await whileWanted(m_exists, outcomeOf(m_passwords.add(proxies)));
  if (passwords.failure) proxies = m_passwords.withNamesOfStored(proxies);
  if (!passwords.failure || !m_passwords.areOnlyInText()) {
    Json changes{{"config", configText(config, m_deployment)}};
    changes.update(otherChanges);
    co_await whileWanted(m_exists, write(changes));
  }
  if (!passwords.failure) passwords = co_await outcomeOf(m_passwords.removeOthers(proxies));
  if (passwords.failure) throw preferenceFailure("write", passwords.failure);
}

QCoro::Task<> PreferenceStore::pendingWrites() {
  return m_saves.run([this] { return m_preferences.pendingWrites(); });
}

QCoro::Task<Config> PreferenceStore::withPasswords(Config config) {
  QList<ChainProxyConfig> &proxies = config.appSettingProps.chainProxies;
  proxies = co_await m_passwords.fill(proxies);
  co_return config;
}
