#include "settings_writer.h"

#include <QElapsedTimer>
#include <QFile>

#include "app_log.h"
#include "core_rights.h"
#include "network_tools.h"

static constexpr int needsAdministrator = 14;

QCoro::Task<CommandOutcome> SettingsWriter::write(QList<OsCommand> commands, Wanted wanted) {
  QElapsedTimer timer;
  timer.start();
  diagEvent(m_eventName + ".started", {{"backend", "networksetup"}, {"command_count", commands.size()}});
  for (OsCommand &command : commands) command.limit = m_limit;

  // The tool of a managed Mac asks for a password itself, anew for each change, and the user needs more time than it is
  // given. From then on it isn't tried any more, unless there is nothing else to ask with.
  CommandOutcome outcome{.command = commands.first(), .position = 0, .timedOut = true};
  if (!m_toolAsks || (!m_mayAsk && !m_isRefused)) outcome = co_await whileWanted(wanted, m_runner.runAll(commands));
  m_toolAsks = outcome.timedOut;
  const bool needsRights = m_toolAsks || (outcome.result && outcome.result->exitCode == needsAdministrator);
  const bool asks = needsRights && m_mayAsk;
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

static QCoro::Task<CommandOutcome> ask(CommandRunner runner, OsCommand question,
                                       std::shared_ptr<PasswordQuestions> questions, int refusals) {
  if (questions->refusals != refusals) co_return CommandOutcome{.systemError = accessDenied};
  if (!question.owner) co_return CommandOutcome();  // withdrawn before its turn came
  CommandOutcome outcome = co_await runner.runAll({question});
  if (outcome.result && isRefusedByUser(*outcome.result)) {
    ++questions->refusals;
    outcome.systemError = accessDenied;
  }
  co_return outcome;
}

QCoro::Task<CommandOutcome> SettingsWriter::runAsAdministrator(QList<OsCommand> commands, Wanted wanted) {
  const QString commandText = "osascript " + commands.first().arguments.value(0);
  if (QFile::exists(m_noteFile)) commands.prepend({"/usr/bin/stat", "-f", "%Su:%Sg %Sp", m_noteFile});
  m_question = std::make_unique<QObject>();
  const OsCommand question = asAdministrator(commands).ownedBy(m_question.get());
  const auto askInTurn = [=, runner = m_runner, questions = m_questions, refusals = m_questions->refusals] {
    return ask(runner, question, questions, refusals);
  };
  CommandOutcome outcome = co_await whileWanted(wanted, m_questions->queue.run(askInTurn));
  outcome.commandText = commandText;
  const bool isWithdrawn = !std::exchange(m_question, {});
  m_mayAsk = outcome.ok || isWithdrawn;
  m_isRefused = outcome.systemError.has_value();
  co_return outcome;
}
