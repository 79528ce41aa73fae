/*
 * Runs command-line tools as child processes and awaits them in coroutines. A single run starts
 * the tool, waits for its end, under a time limit if one is set, and collects exit code and
 * output. A sequence repeats this and turns a failed start or a timeout into fields of its
 * outcome, where a single run lets the exception through.
 */
#include "command_runner.h"

#include <QDir>
#include <QFileInfo>

#include "time_limit.h"

namespace {

QCoro::Task<ProcessRunResult> runTool(QString path, OsCommand command) {
  const ChildProcess process(path, command.arguments, command.input);
  if (command.owner) QObject::connect(command.owner, &QObject::destroyed, process.operator->(), &QProcess::kill);
  co_await process.started();
  if (command.limit) {
    co_await withTimeLimit(process.ended(), *command.limit, QStringLiteral("%1 took too long").arg(command.program));
  } else {
    co_await process.ended();
  }
  co_return ProcessRunResult{process->exitCode(), QString::fromUtf8(process->readAllStandardOutput()),
                             QString::fromUtf8(process->readAllStandardError())};
}

// Both parameters are values because the coroutine still reads them after its caller has returned.
QCoro::Task<CommandOutcome> runSequence(CommandRunner runner, QList<OsCommand> commands) {
  CommandOutcome outcome;
  for (const OsCommand &command : commands) {
    outcome.command = command;
    ++outcome.position;
    // Without this, a command that throws would keep its predecessor's result, whose exit code 0
    // would count as success.
    outcome.result.reset();
    try {
      outcome.result = co_await runner.run(command);
    } catch (const ProcessStartFailure &failure) {
      outcome.startFailure = failure;
    } catch (const TimedOut &) {
      outcome.timedOut = true;
    }
    outcome.ok = outcome.result && outcome.result->exitCode == 0;
    if (!outcome.ok) break;
  }
  co_return outcome;
}

}  // namespace

QCoro::Task<ProcessRunResult> CommandRunner::run(OsCommand command) const {
  return runTool(pathOf(command.program), command);
}

QCoro::Task<CommandOutcome> CommandRunner::runAll(QList<OsCommand> commands) const {
  return runSequence(*this, std::move(commands));
}

QString CommandRunner::pathOf(const QString &program) const {
#ifndef Q_OS_MACOS
  // Only the file name is kept: /usr/sbin/tool becomes tool inside the directory.
  if (!m_toolsDirectory.isEmpty()) return QDir(m_toolsDirectory).filePath(QFileInfo(program).fileName());
#endif
  return program;
}
