#pragma once

#include "app_paths.h"
#include "worker.h"

// Keeps the program's secrets as encrypted files that only the user can read. The key lies beside them: this guards
// against backups, synchronised folders and curious eyes, not against programs that run as the user.
//
// A secret that is there but can't be read is a failure, never an empty text.
class LocalSecretStore {
 public:
  explicit LocalSecretStore(const AppPaths &paths);

  QCoro::Task<std::optional<QString>> read(QString name);
  QCoro::Task<> write(QString name, QString value);
  QCoro::Task<> remove(QString name);
  // Ends when all that was begun has ended.
  QCoro::Task<> pendingWrites() {
    return onWorker([] {}, &m_worker);
  }

 private:
  QString m_directory;
  QThreadPool m_worker;  // one thread, so that calls take effect in their order
};
