#include "event_log.h"

#include <QDir>

#include "app_paths.h"
#include "crypto.h"
#include "redaction.h"
#include "worker.h"

EventLog &EventLog::shared() {
  static EventLog log([] { return AppPaths().homeDirectoryPath(); });
  return log;
}

EventLog::EventLog(Directory home, Clock clock, EventLogLimits limits)
    : m_home(std::move(home)),
      m_clock(std::move(clock)),
      m_limits(limits),
      m_session(randomBytes(8).toHex().toStdString()) {
  m_writer.setMaxThreadCount(1);
  m_writer.setExpiryTimeout(-1);
}

void EventLog::record(const QString &event, const Json &fields) {
  Json line{{"timestamp", nullptr},
            {"session", m_session},
            {"sequence", nullptr},
            {"event", normalizeEventName(event)},
            {"fields", redactLogFields(fields)}};

  const std::lock_guard lock(m_lock);
  line["timestamp"] = utcText(m_clock());
  line["sequence"] = ++m_sequence;
  m_lines.append(dumpJson(line) + '\n');
  // A write that hasn't begun yet takes this line along.
  if (m_lines.size() == 1) m_writer.start([this] { writeLines(); });
}

void EventLog::writeLines() {
  std::unique_lock lock(m_lock);
  const QByteArrayList lines = std::exchange(m_lines, {});
  lock.unlock();
  try {
    files().append(lines, !m_isEnding);
  } catch (const std::exception &) {
    // Without a home there is no place left to tell it.
  }
}

QCoro::Task<> EventLog::pendingWrite() {
  co_await onWorker([] {}, &m_writer);
}

QCoro::Task<QString> EventLog::readAll() {
  co_return co_await onWorker([this] { return files().readAll(); }, &m_writer);
}

EventFiles EventLog::files() const {
  const QString directory = m_home() + "/diagnostics";
  if (!QDir().mkpath(directory)) throw std::runtime_error("can't make " + directory.toStdString());
  return {directory, m_limits};
}
