#include "app_log.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QScopedValueRollback>
#include <cstdio>

#include "event_log.h"
#include "redaction.h"

namespace {

LogSink logSink;  // touched on the main thread alone
thread_local bool fillsList = false;

// Not through Qt's messages, since those are forwarded to appLog.
void print(const QString &line) {
  const QByteArray text = line.toUtf8() + '\n';
  std::fwrite(text.constData(), 1, text.size(), stderr);
}

void addToList(const Log &entry) {
  const QScopedValueRollback filling(fillsList, true);
  try {
    if (logSink) logSink(entry);
  } catch (const std::exception &failure) {
    print(QStringLiteral("[APP] the log list refused a line: ") + failure.what());
  }
}

void publish(const QString &line, LogLevel level) {
  print(line);
  if (fillsList) return;  // who logs each line of the list would never end
  if (QCoreApplication *app = QCoreApplication::instance())
    QMetaObject::invokeMethod(app, [entry = Log::now(line, level)] { addToList(entry); });
}

}  // namespace

PlainFields Log::fields() {
  static const auto list =
      plainFields(Field{"logLevel", &Log::logLevel}.key("LogLevel"), Field{"payload", &Log::payload}.key("Payload"),
                  Field{"dateTime", &Log::dateTime});
  return list;
}

bool Log::operator==(const Log &) const = default;

Log Log::now(const QString &payload, LogLevel level) {
  return {level, payload, QDateTime::currentDateTime().toString("yyyy-MM-dd HH:mm:ss")};
}

void appLog(const QString &message, LogLevel level) { publish("[APP] " + hideCredentials(message), level); }

void diagEvent(const QString &event, const Json &fields) {
  EventLog::shared().record(event, fields);
  publish("[DIAG] " + normalizeEventName(event) + ' ' + QString::fromUtf8(dumpJson(redactLogFields(fields))),
          LogLevel::info);
}

void setLogSink(LogSink sink) { logSink = std::move(sink); }
