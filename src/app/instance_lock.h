#pragma once

#include <QString>

// Only one copy of the program runs for a user. The first one holds a lock on a file until its process ends, however
// it ends.
class InstanceLock {
 public:
  explicit InstanceLock(const QString &directory) : m_path(directory + "/Tarsil.lock") {}
  ~InstanceLock();
  Q_DISABLE_COPY_MOVE(InstanceLock)

  // False when another copy runs. Throws std::system_error when the lock can't be taken for any other reason.
  bool acquire();

 private:
  QString m_path;
  int m_file = -1;
};
