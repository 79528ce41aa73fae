#pragma once

#include <QDir>

#include "../database/database_file.h"
#include "../foundation/result_of.h"
#include "config_loader.h"
#include "read_file.h"

// What the program keeps on the disk, which a test prepares and looks into.
class ProgramHome : public DatabaseFile {
 public:
  ProgramHome() {
    // Events don't go into the files of whoever runs the tests.
    static const QTemporaryDir events;
    qputenv("XDG_DATA_HOME", QFile::encodeName(events.path()));
  }

  QString file(const QString &name) const { return paths().homeDirectoryPath() + '/' + name; }
  QByteArray content(const QString &name) const { return readFile(file(name)).value_or("(none)"); }
  QByteArray preferences() const { return content("preferences.json"); }
  void writePreferences(const QByteArray &text) const { replaceFile(file("preferences.json"), text); }

  // Until it is lifted no secret can be read or written.
  void blockSecrets() const {
    QFile::rename(file(masterKey), file("key"));
    QDir().mkpath(file(masterKey));
  }
  void unblockSecrets() const {
    QDir().rmdir(file(masterKey));
    QFile::rename(file("key"), file(masterKey));
  }

 private:
  static constexpr const char *masterKey = ".secure-storage/.master-key";
};

// The preferences as they stand in their file, where objects are kept as texts.
inline QByteArray preferencesFile(const QByteArray &preferences) {
  Json values = parseJson(preferences);
  for (auto &value : values)
    if (value.is_object()) value = value.dump();
  return dumpJson(values);
}

inline const DeploymentSettings deployment{.defaultTestUrl = "https://test/generate_204",
                                           .formerTestUrls = {"http://test/generate_204"},
                                           .davPasswordMask = "5b0e93c7d14a28f6709dbe3561ac8f42",
                                           .dnsOverHttps = {"https://dns/dns-query"}};

// One start of the program.
class ProgramStart {
 public:
  explicit ProgramStart(
      const ProgramHome &home,
      Preferences::WriteFile writeFile = [](const QString &path, const QByteArray &bytes) { replaceFile(path, bytes); })
      : paths(home.paths()),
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
  static QCoro::Task<ProxyCleanup> answer(ProxyCleanup cleanup) { co_return cleanup; }
};
