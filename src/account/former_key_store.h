#pragma once

#include <QElapsedTimer>

#include "command_runner.h"
#include "time_limit.h"

// The Mac's own key store, in which a former installation kept its secrets. The system may ask the user about each one
// that is read.
class FormerKeyStore {
 public:
  // All questions together may take that long: the program's start waits for them.
  FormerKeyStore(const CommandRunner &system, const QString &service,
                 std::chrono::milliseconds patience = std::chrono::seconds(100))
      : m_system(system), m_service(service), m_patience(patience) {
    m_since.start();
  }

  QCoro::Task<QStringList> names() const;
  QCoro::Task<std::optional<QString>> read(QString name) const;

 private:
  QCoro::Task<ProcessRunResult> ask(QStringList arguments) const;

  CommandRunner m_system;
  QString m_service;
  std::chrono::milliseconds m_patience;
  QElapsedTimer m_since;
};
