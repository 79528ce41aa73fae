#pragma once

#include "app_paths.h"
#include "preference_failure.h"
#include "record.h"
#include "replace_file.h"
#include "serial_task_queue.h"

// What the program remembers, by key, in the file "preferences.json". It is read at the first use; from then on reads
// answer from memory.
//
//   const bool remember = preferences.read<bool>("xboard.remember_me").value_or(false);
//   co_await preferences.write("xboard.remember_me", true);
class Preferences {
 public:
  using WriteFile = std::function<void(const QString &path, const QByteArray &bytes)>;

  explicit Preferences(
      const AppPaths &paths,
      WriteFile writeFile = [](const QString &path, const QByteArray &bytes) { replaceFile(path, bytes); });

  // None if the key is absent. Throws FormatError if the value is of another type. If the file can't be read, every
  // call throws the same PreferenceStorageException, and nothing is written over it.
  template <class T>
  std::optional<T> read(const QString &key) const {
    const Json &all = values();
    const auto found = all.find(key.toStdString());
    if (found == all.end()) return {};
    return fromJson<T>(*found);
  }
  // The same for who can go on without the value, also if it is of another type.
  template <class T>
  T readOr(const QString &key, T otherwise) const {
    try {
      return read<T>(key).value_or(otherwise);
    } catch (const FormatError &) {
      return otherwise;
    }
  }
  QStringList keys() const;

  // Writes run one after another. What one changes is read once it is on the disk; one that fails changes nothing.
  template <class T>
  QCoro::Task<> write(const QString &key, const T &value) {
    return change({{key, value}});
  }
  QCoro::Task<> remove(const QString &key) { return change({{key, nullptr}}); }
  // Several at once: an object from key to value, in which null removes a key.
  QCoro::Task<> change(Json changes);

  // Ends when all writes so far have ended.
  QCoro::Task<> pendingWrites();

 private:
  const Json &values() const;
  QCoro::Task<> store(Json changes);

  QString m_path;
  WriteFile m_writeFile;
  mutable Json m_values;  // null until the file was read
  mutable std::optional<PreferenceStorageException> m_openFailure;
  Existence m_exists;
  SerialTaskQueue m_writes;
};
