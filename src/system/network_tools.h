#pragma once

#include "command_runner.h"
#include "waiting.h"

// The Mac's network tools in the hands of one operation. It remembers the first that failed, which explains why the
// operation did, and ends quietly once nobody wants the operation any more.
class NetworkTools {
 public:
  NetworkTools(CommandRunner runner, std::chrono::milliseconds limit, Wanted wanted)
      : m_runner(std::move(runner)), m_limit(limit), m_wanted(std::move(wanted)) {}

  // What the tool printed; none if it failed.
  QCoro::Task<std::optional<QString>> ask(OsCommand command);
  QCoro::Task<std::optional<QString>> networksetup(QStringList arguments);
  QCoro::Task<std::optional<QString>> scutil(QStringList commands);

  // The same for a caller who judges the outcome himself.
  QCoro::Task<CommandOutcome> run(OsCommand command);
  void remember(const CommandOutcome &outcome);

  const std::optional<CommandOutcome> &firstFailure() const { return m_firstFailure; }
  bool usedFallback = false;

 private:
  CommandRunner m_runner;
  std::chrono::milliseconds m_limit;
  Wanted m_wanted;
  std::optional<CommandOutcome> m_firstFailure;
};

// The tool and what it was to do, and why it didn't: for the log.
QString commandText(const CommandOutcome &outcome);
QString failureText(const CommandOutcome &outcome);

inline const QString networksetupPath = QStringLiteral("/usr/sbin/networksetup");
