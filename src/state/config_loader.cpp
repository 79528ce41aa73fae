#include "config_loader.h"

#include "app_log.h"
#include "failure_type.h"
#include "legacy_config.h"
#include "profile_import.h"
#include "settings_defaults.h"
#include "stored_config.h"

namespace {

constexpr int dataVersion = 1;
constexpr int formerMixedPort = 7890;

template <class Function>
auto decode(Function function) {
  try {
    return function();
  } catch (const std::exception &) {
    throw PreferenceStorageException("decode", std::current_exception());
  }
}

bool namesMixedPort(const Json &stored) {
  return !stored.value("/patchClashConfig/mixed-port"_json_pointer, Json()).is_null();
}

// Older versions kept passwords in the text. The configuration is as it was read from there.
bool holdsOpenPassword(const Json &stored, const Config &config) {
  const auto &proxies = config.appSettingProps.chainProxies;
  if (std::any_of(proxies.begin(), proxies.end(), [](const auto &proxy) { return !proxy.password.isEmpty(); }))
    return true;
  if (!config.davProps || config.davProps->password.isEmpty()) return false;
  return jsonToText(stored["davProps"]["password"]) == config.davProps->password;
}

}  // namespace

struct ConfigLoader::Loaded {
  Config config;
  bool namesMixedPort = false;
};

QCoro::Task<Config> ConfigLoader::load() {
  const std::optional<Json> stored = m_store.readConfigMap();
  const int version = m_store.readDataVersion();
  if (version > dataVersion)
    throw std::runtime_error("Local data version " + std::to_string(version) + " is newer than " +
                             std::to_string(dataVersion) + ".");

  Loaded loaded;
  if (stored && stored->contains("proxiesStyle"))
    loaded = co_await convertLegacy(*stored);
  else
    loaded = co_await readPresent(stored, version);
  co_return co_await moveMixedPort(loaded);
}

QCoro::Task<ConfigLoader::Loaded> ConfigLoader::readPresent(std::optional<Json> stored, int version) {
  std::optional<Json> coreSettings;
  if (version == 0) coreSettings = m_store.readLegacyCoreConfig();
  if (coreSettings) {
    if (!stored) stored = Json::object();
    if (!stored->contains("patchClashConfig")) (*stored)["patchClashConfig"] = *coreSettings;
  }
  if (!stored) co_return Loaded{defaultConfig(m_deployment)};

  const Config read = decode([&] { return configFromJson(*stored, m_deployment); });
  const Config config = co_await m_store.withPasswords(read);
  if (coreSettings) {
    const Json merged{{"clash_config", nullptr}, {"version", dataVersion}};
    co_await m_store.saveConfig(config, merged);
  } else if (holdsOpenPassword(*stored, read)) {
    co_await m_store.saveConfig(config);
  }
  co_return Loaded{config, namesMixedPort(*stored)};
}

// The new ids are remembered until all is done: if the program ends in between, the next start makes the same rows and
// files again, and not a second set of them.
QCoro::Task<ConfigLoader::Loaded> ConfigLoader::convertLegacy(Json stored) {
  if (const auto coreSettings = m_store.readLegacyCoreConfig()) stored["patchClashConfig"] = *coreSettings;
  const Json knownIds = m_store.readJsonObject("tarsil.legacy_ids").value_or(Json::object());
  const LegacyConversion conversion =
      decode([&] { return convertLegacyConfig(stored, fromJson<LegacyIds>(knownIds), m_newIds, m_paths); });
  const Json &converted = conversion.data.configMap.value;
  const Config read = decode([&] { return configFromJson(converted, m_deployment); });
  const Config config = co_await m_store.withPasswords(read);

  const Json begun{{"tarsil.legacy_ids", dumpJson(conversion.ids)}};
  const Json done{{"tarsil.legacy_ids", nullptr}, {"clash_config", nullptr}, {"version", dataVersion}};
  co_await m_store.write(begun);
  const auto writeFiles = [conversion] { writeLegacyFiles(conversion); };
  co_await onWorker(writeFiles);
  co_await saveAllProfileData(m_database, conversion.data);
  co_await m_store.saveConfig(config, done);
  co_return Loaded{config, namesMixedPort(converted)};
}

// The former port is that of other programs too, so it's left once; who chooses it after that keeps it.
QCoro::Task<Config> ConfigLoader::moveMixedPort(Loaded loaded) {
  int &port = loaded.config.patchClashConfig.mixedPort;
  if (m_store.isDesktopPortMigrated()) {
    if (!loaded.namesMixedPort) port = defaultMixedPort;
    co_return loaded.config;
  }
  if (port == formerMixedPort) {
    if (!co_await clearOldProxy()) co_return loaded.config;  // the next start tries again
    port = defaultMixedPort;
  }
  const Json moved{{"tarsil.desktop_mixed_port_v1", true}};
  co_await m_store.saveConfig(loaded.config, moved);
  co_return loaded.config;
}

QCoro::Task<bool> ConfigLoader::clearOldProxy() {
  Json event{{"port", formerMixedPort}, {"target_port", defaultMixedPort}};
  try {
    const ProxyCleanup cleanup = co_await m_clearProxy(formerMixedPort);
    if (cleanup.done) co_return true;
    event["stage"] = cleanup.stage;
    if (cleanup.errorCode) event["error_code"] = *cleanup.errorCode;
  } catch (const std::exception &failure) {
    event["stage"] = "native_exception";
    event["error_type"] = failureType(failure);
  }
  diagEvent("migration.desktop_port.deferred", event);
  co_return false;
}
