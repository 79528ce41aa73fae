#include "network_tools.h"

QCoro::Task<std::optional<QString>> NetworkTools::ask(OsCommand command) {
  const CommandOutcome outcome = co_await run(std::move(command));
  remember(outcome);
  co_return outcome.ok ? std::optional(outcome.result->standardOutput) : std::nullopt;
}

QCoro::Task<std::optional<QString>> NetworkTools::networksetup(QStringList arguments) {
  return ask({networksetupPath, arguments});
}

QCoro::Task<std::optional<QString>> NetworkTools::scutil(QStringList commands) {
  commands.append("quit");
  return ask(OsCommand("/usr/sbin/scutil").reading(commands.join('\n').toUtf8() + '\n'));
}

QCoro::Task<CommandOutcome> NetworkTools::run(OsCommand command) {
  command.limit = std::min(command.limit.value_or(m_limit), m_limit);
  return whileWanted(m_wanted, m_runner.runAll({command}));
}

void NetworkTools::remember(const CommandOutcome &outcome) {
  if (!outcome.ok && !m_firstFailure) m_firstFailure = outcome;
}

QString commandText(const CommandOutcome &outcome) {
  if (!outcome.commandText.isEmpty() || !outcome.command) return outcome.commandText;
  return outcome.command->program + ' ' + outcome.command->arguments.value(0);
}

QString failureText(const CommandOutcome &outcome) {
  const QString command = commandText(outcome);
  if (outcome.timedOut) return command + " took too long";
  if (outcome.startFailure) return command + " failed: " + outcome.startFailure->what();
  if (!outcome.result) return command;
  const auto &[exitCode, output, error] = *outcome.result;
  return command + QStringLiteral(" exited with %1: ").arg(exitCode) + (error + output).trimmed();
}
