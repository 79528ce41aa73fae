#pragma once

#include <QFileSystemWatcher>

// Only one copy of the program runs for a user. The first one holds a lock on a file until its process ends, however
// it ends.
class InstanceLock : public QObject {
  Q_OBJECT

 public:
  explicit InstanceLock(const QString &directory);
  ~InstanceLock() override;

  // False when another copy runs, which is told. Throws std::system_error when the lock can't be taken for any other
  // reason.
  bool acquire();

 signals:
  void otherStarted();  // a second copy, which ends by itself

 private:
  const QString m_path;
  QFileSystemWatcher m_watcher;
  int m_file = -1;
};
