#include "instance_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <QFile>
#include <system_error>

namespace {
[[noreturn]] void fail(int error, const QString &path) {
  throw std::system_error(error, std::generic_category(), path.toStdString());
}
}  // namespace

InstanceLock::InstanceLock(const QString &directory) : m_path(directory + "/Tarsil.lock") {
  connect(&m_watcher, &QFileSystemWatcher::fileChanged, this, &InstanceLock::otherStarted);
}

InstanceLock::~InstanceLock() {
  if (m_file >= 0) close(m_file);
}

bool InstanceLock::acquire() {
  if (m_file >= 0) return true;

  // A started process must not inherit the file, or it would keep the lock.
  const int file = open(QFile::encodeName(m_path).constData(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  if (file < 0) fail(errno, m_path);
  if (flock(file, LOCK_EX | LOCK_NB) == 0) {
    m_file = file;
    m_watcher.addPath(m_path);
    return true;
  }
  const int error = errno;
  futimens(file, nullptr);  // what the other copy watches for
  close(file);
  if (error != EWOULDBLOCK) fail(error, m_path);
  return false;
}
