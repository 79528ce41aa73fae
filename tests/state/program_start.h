#pragma once

#include "config_loader.h"
#include "program_home.h"
#include "records/settings.h"

inline const DeploymentSettings deployment{.defaultTestUrl = "https://test/generate_204",
                                           .formerTestUrls = {"http://test/generate_204"},
                                           .davPasswordMask = "5b0e93c7d14a28f6709dbe3561ac8f42",
                                           .dnsOverHttps = {"https://dns/dns-query"}};

// One start of the program.
class ProgramStart {
 public:
  using WriteFile = Preferences::WriteFile;

  explicit ProgramStart(const ProgramHome &home, WriteFile writeFile = writeToDisk)
      : ProgramStart(home.paths(), std::move(writeFile)) {}
  explicit ProgramStart(const AppPaths &paths, WriteFile writeFile = writeToDisk)
      : paths(paths),
        secrets(paths),
        preferences(paths, std::move(writeFile)),
        store(preferences, secrets, deployment),
        database(paths) {}

  Config load(ProxyCleanup cleanup = {.done = true}) {
    const auto clearProxy = [cleanup](int) { return answer(cleanup); };
    return resultOf(ConfigLoader(store, database, paths, deployment, clearProxy).load());
  }

  AppPaths paths;
  LocalSecretStore secrets;
  Preferences preferences;
  PreferenceStore store;
  AppDatabase database;

 private:
  static void writeToDisk(const QString &path, const QByteArray &bytes) { replaceFile(path, bytes); }
  static QCoro::Task<ProxyCleanup> answer(ProxyCleanup cleanup) { co_return cleanup; }
};
