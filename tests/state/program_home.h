#pragma once

#include <QDir>

#include "../database/database_file.h"
#include "../foundation/result_of.h"
#include "local_secret_store.h"
#include "preferences.h"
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
