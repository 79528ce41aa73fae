#pragma once

#include "app_database.h"
#include "ids.h"
#include "preference_store.h"

struct Config;

// What became of clearing the program's old entries from the system's proxy settings.
struct ProxyCleanup {
  bool done = false;
  QString stage = "native_unavailable";  // where it stopped
  std::optional<int> errorCode;
};

// Reads the configuration at the start, and brings what older versions stored up to date.
//
// It ends with a failure when something can't be read or saved, and the program must not start then: with defaults in
// place of the user's settings, the next save would destroy them.
class ConfigLoader {
 public:
  using ClearProxy = std::function<QCoro::Task<ProxyCleanup>(int port)>;

  ConfigLoader(PreferenceStore &store, AppDatabase &database, AppPaths paths, DeploymentSettings deployment,
               ClearProxy clearProxy)
      : m_store(store),
        m_database(database),
        m_paths(std::move(paths)),
        m_deployment(std::move(deployment)),
        m_clearProxy(std::move(clearProxy)) {}

  QCoro::Task<Config> load();

 private:
  struct Loaded;

  QCoro::Task<Loaded> readPresent(std::optional<Json> stored, int version);
  QCoro::Task<Loaded> convertLegacy(Json stored);
  QCoro::Task<Config> moveMixedPort(Loaded loaded);
  QCoro::Task<bool> clearOldProxy();

  PreferenceStore &m_store;
  AppDatabase &m_database;
  AppPaths m_paths;
  DeploymentSettings m_deployment;
  ClearProxy m_clearProxy;
  IdGenerator m_newIds;
};
