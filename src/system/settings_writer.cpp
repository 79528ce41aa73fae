#include "settings_writer.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFile>

#include "app_log.h"
#include "core_rights.h"
#include "network_tools.h"

static constexpr int needsAdministrator = 14;

// Who types his password fast, where the tool asks for it at each change, isn't asked for all of them one by one: a
// change that took long though the tool answers fast counts like one that took too long.
static QCoro::Task<CommandOutcome> runUnlessAsked(CommandRunner runner, QList<OsCommand> commands) {
  QElapsedTimer timer;
  timer.start();
  CommandOutcome outcome = co_await runner.runAll({commands.first()});
  const auto time = timer.restart();
  if (!outcome.ok || commands.size() == 1) co_return outcome;
  if (time > commands.first().limit->count() / 5) {
    co_await runner.runAll({{networksetupPath, "-listallnetworkservices"}});
    if (time > 4 * timer.elapsed()) co_return {.command = commands[1], .position = 1, .timedOut = true};
  }
  outcome = co_await runner.runAll(commands.mid(1));
  ++outcome.position;
  co_return outcome;
}

QCoro::Task<CommandOutcome> SettingsWriter::write(QList<OsCommand> commands, bool isOurs, Wanted wanted) {
  QElapsedTimer timer;
  timer.start();
  diagEvent(m_eventName + ".started", {{"backend", "networksetup"}, {"command_count", commands.size()}});
  for (OsCommand &command : commands) command.limit = m_limit;

  // The tool of a managed Mac asks for a password itself, anew for each change, and the user needs more time than it is
  // given. From then on it isn't tried any more, unless there is nothing else to ask with.
  CommandOutcome outcome{.command = commands.first(), .position = 0, .timedOut = true};
  if (!m_toolAsks || (!m_mayAsk && !m_isRefused))
    outcome = co_await whileWanted(wanted, runUnlessAsked(m_runner, commands));
  m_toolAsks = outcome.timedOut;
  const bool needsRights = m_toolAsks || (outcome.result && outcome.result->exitCode == needsAdministrator);
  const bool asks = needsRights && m_mayAsk && isOurs == m_aimsAtOurs;
  bool committed = outcome.ok || outcome.position > 0;
  if (asks) {
    outcome = co_await runAsAdministrator(commands.mid(outcome.position), wanted);
    committed |= outcome.ok;
  }
  if (needsRights && !outcome.ok && m_isRefused) outcome.systemError = accessDenied;

  Json fields{{"backend", "networksetup"},
              {"success", outcome.ok},
              {"committed", committed},
              {"authorization_attempted", asks},
              {"authorization_used", asks && outcome.ok},
              {"authorization_cancelled", asks && m_isRefused}};
  if (!outcome.ok) fields["reason"] = failureText(outcome);
  if (outcome.systemError) fields["system_error"] = *outcome.systemError;
  fields["elapsed_ms"] = timer.elapsed();
  diagEvent(m_eventName + ".completed", fields);
  co_return outcome;
}

void SettingsWriter::setAim(bool isOurs) {
  if (std::exchange(m_aimsAtOurs, isOurs) != isOurs) m_question.reset();
}

QCoro::Task<bool> SettingsWriter::asksForFormerNetwork(Wanted wanted) const {
  const auto isAsking = [this] { return m_question && m_aimsAtOurs; };
  if (!isAsking()) co_return false;
  NetworkTools tools(m_runner, m_limit, wanted);
  const auto primary = co_await whileWanted(wanted, readPrimaryService(tools));
  co_return isAsking() && primary && primary->identity != m_service;
}

QCoro::Task<CommandOutcome> SettingsWriter::runAsAdministrator(QList<OsCommand> commands, Wanted wanted) {
  const QString commandText = "osascript " + commands.first().arguments.value(0);
  QList<OsCommand> condition;
  if (m_aimsAtOurs)
    condition.append({"/bin/ps", "-ww", "-o", "command=", "-p", QString::number(QCoreApplication::applicationPid())});
  else if (QFile::exists(m_noteFile))
    condition.append({"/usr/bin/stat", "-f", "%Su:%Sg %Sp", m_noteFile});
  QStringList changes;
  for (const OsCommand &command : commands) changes += shellText(condition + QList{command});
  m_question = std::make_unique<QObject>();
  CommandOutcome outcome =
      co_await whileWanted(wanted, runWithPassword(m_questions, m_runner, changes, m_question.get()));
  outcome.commandText = commandText;
  const bool isWithdrawn = !std::exchange(m_question, {});
  m_mayAsk = outcome.ok || isWithdrawn;
  m_isRefused = outcome.systemError.has_value();
  co_return outcome;
}
