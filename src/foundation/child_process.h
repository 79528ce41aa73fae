#pragma once

#include <QProcess>

#include "shared_task.h"

// A program could not be started at all: it is missing, or may not be run.
class ProcessStartFailure : public std::runtime_error {
 public:
  ProcessStartFailure(const QString &message, int osError)
      : std::runtime_error(message.toStdString()), osError(osError) {}

  int osError;
};

// A program that this one started. Dropped while it runs it is killed, and unlike with a bare QProcess nobody is held
// up until it has ended.
class ChildProcess {
 public:
  // Starts the program at once; the input is all that it gets to read.
  ChildProcess(const QString &program, const QStringList &arguments, const QByteArray &input = {});

  QProcess *operator->() const { return m_process.get(); }

  QCoro::Task<> started() const { return m_started.join(); }  // throws ProcessStartFailure
  QCoro::Task<> ended() const { return m_ended.join(); }

  // Asks the program to end and tells whether it did within the limit. Who asks meanwhile joins that attempt.
  QCoro::Task<bool> terminate(std::chrono::milliseconds limit = std::chrono::seconds(10));

 private:
  std::shared_ptr<QProcess> m_process;
  SharedResult<> m_started;
  SharedResult<> m_ended;
  SharedTask<bool> m_termination;
};
