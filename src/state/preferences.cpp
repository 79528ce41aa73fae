#include "preferences.h"

#include "read_file.h"
#include "worker.h"

static Json readValues(const QString &path) {
  const std::optional<QByteArray> text = readFile(path);
  if (!text) return Json::object();
  Json values = parseJson(*text);
  if (!values.is_object()) throw FormatError(path + " holds no object");
  return values;
}

Preferences::Preferences(const AppPaths &paths, WriteFile writeFile)
    : m_path(paths.homeDirectoryPath() + "/preferences.json"), m_writeFile(std::move(writeFile)) {}

// A file that couldn't be read isn't tried again: a part of the program would already go on without its values.
const Json &Preferences::values() const {
  if (m_openFailure) throw *m_openFailure;
  if (!m_values.is_null()) return m_values;
  try {
    m_values = readValues(m_path);
  } catch (const std::exception &) {
    m_openFailure = preferenceFailure("initialize", std::current_exception());
    throw *m_openFailure;
  }
  return m_values;
}

QStringList Preferences::keys() const {
  QStringList keys;
  for (const auto &[key, value] : values().items()) keys.append(QString::fromStdString(key));
  return keys;
}

QCoro::Task<> Preferences::change(Json changes) {
  return m_writes.run([=, this] { return store(changes); });
}

static QCoro::Task<> nothing() { co_return; }

QCoro::Task<> Preferences::pendingWrites() { return m_writes.run(&nothing); }

QCoro::Task<> Preferences::store(Json changes) {
  Json next = values();
  for (const auto &[key, value] : changes.items()) {
    if (value.is_null())
      next.erase(key);
    else
      next[key] = value;
  }
  if (next == m_values) co_return;

  const auto job = [write = m_writeFile, path = m_path, text = dumpJson(next)] { write(path, text); };
  co_await whileWanted(m_exists, onWorker(job));
  m_values = std::move(next);
}
