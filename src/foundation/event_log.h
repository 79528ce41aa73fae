#pragma once

#include <QCoroTask>
#include <QThreadPool>
#include <atomic>
#include <mutex>

#include "clock.h"
#include "event_files.h"
#include "json.h"

// The program's structured log for those who have to find a fault: one JSON line for each notable step, without secrets
// and personal data, kept in a few files that never grow large. Any thread may record.
class EventLog {
 public:
  // Answers the application's home. Asked before each write, on the writer's thread.
  using Directory = std::function<QString()>;

  static EventLog &shared();

  explicit EventLog(Directory home, Clock clock = &std::chrono::system_clock::now, EventLogLimits limits = {});

  // The event is named as "startup.ready", its fields are an object with snake_case keys. Doesn't wait for the disk.
  void record(const QString &event, const Json &fields = Json::object());

  // A program that ends leaves its last lines to the system, which brings them to a busy disk without it.
  void setEnding(bool isEnding) { m_isEnding = isEnding; }

  // Ends when all that is recorded so far is on the disk, or lost because the disk refused it. Never fails.
  QCoro::Task<> pendingWrite();

  // The kept files in one text, oldest first, with all that is recorded so far. Throws when they can't be read.
  QCoro::Task<QString> readAll();

 private:
  EventFiles files() const;
  void writeLines();

  const Directory m_home;
  const Clock m_clock;
  const EventLogLimits m_limits;
  const std::string m_session;
  std::atomic<bool> m_isEnding = false;

  std::mutex m_lock;  // guards what follows, and keeps times, numbers and lines in one order
  qint64 m_sequence = 0;
  QByteArrayList m_lines;

  QThreadPool m_writer;  // one thread; last, so that it has ended before the rest goes
};
