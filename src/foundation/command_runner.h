#pragma once

#include <QPointer>

#include "child_process.h"

// One call of a tool, which goes by its path on a Mac: {"/usr/sbin/networksetup", "-getwebproxy", service}.
class OsCommand {
 public:
  template <std::convertible_to<QString>... Arguments>
  OsCommand(QString program, Arguments... arguments) : OsCommand(program, QStringList{QString(arguments)...}) {}
  OsCommand(QString program, QStringList arguments) : program(program), arguments(arguments) {}

  OsCommand &&reading(QByteArray text) && { return input = text, std::move(*this); }
  OsCommand &&within(std::chrono::milliseconds time) && { return limit = time, std::move(*this); }
  // For as long as the owner lives; then the tool is killed.
  OsCommand &&ownedBy(const QObject *object) && { return owner = object, std::move(*this); }
  OsCommand &&withoutLimit() && { return limit.reset(), std::move(*this); }  // for tools that wait for the user

  QString program;
  QStringList arguments;
  QByteArray input;
  std::optional<std::chrono::milliseconds> limit = std::chrono::seconds(10);
  QPointer<const QObject> owner;
};

struct ProcessRunResult {
  int exitCode = 0;
  QString standardOutput;
  QString standardError;
};

// What became of a sequence of commands.
struct CommandOutcome {
  bool ok = false;
  std::optional<OsCommand> command;  // the one that failed, or else the last
  qsizetype position = -1;           // its place in the sequence
  std::optional<ProcessRunResult> result;
  std::optional<ProcessStartFailure> startFailure;
  bool timedOut = false;
  QString commandText;             // stands in reports for the command line
  std::optional<int> systemError;  // of a write that asked the user for rights
};

// Runs the operating system's command-line tools, directly and never through a shell.
class CommandRunner {
 public:
  // Elsewhere than on a Mac the tools are taken from this directory.
  explicit CommandRunner(QString toolsDirectory = {}) : m_toolsDirectory(std::move(toolsDirectory)) {}

  // Throws ProcessStartFailure, and TimedOut once it has killed a tool that took too long.
  QCoro::Task<ProcessRunResult> run(OsCommand command) const;

  // Runs one after another and stops at the first that exits with another code than 0, can't start or takes too long.
  QCoro::Task<CommandOutcome> runAll(QList<OsCommand> commands) const;

 private:
  QString pathOf(const QString &program) const;

  QString m_toolsDirectory;
};
