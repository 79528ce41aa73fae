#pragma once

#include <functional>

#include "record.h"

enum class LogLevel { debug, info, warning, error, silent };

// One line of the log that the user can read in the program.
struct Log {
  LogLevel logLevel = LogLevel::info;
  QString payload;
  QString dateTime;  // local, to the second

  static Log now(const QString &payload, LogLevel level = LogLevel::info);

  static PlainFields fields();
  bool operator==(const Log &) const;
};

// appLog and diagEvent print a line and add it to the program's own list. Any thread may call them; they never throw.

// Free text. URLs in it are shortened to their host, and passwords, tokens and the like are taken out.
void appLog(const QString &message, LogLevel level = LogLevel::info);

// A notable step, which the event log keeps as well:
//
//   diagEvent("auth.login.failed", {{"attempt", 2}, {"code", code}});
//
// Hand over names, whole milliseconds and counts: what looks like an address, a file or a time of day is replaced.
void diagEvent(const QString &event, const Json &fields = Json::object());

// Takes the lines into the list, on the main thread. Lines before it is set are only printed.
using LogSink = std::function<void(const Log &)>;
void setLogSink(LogSink sink);
