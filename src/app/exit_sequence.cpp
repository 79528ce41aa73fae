#include "exit_sequence.h"

#include "app_log.h"
#include "failure_type.h"
#include "time_limit.h"

namespace {
void logPhase(const char *phase) { diagEvent("app.exit.phase", {{"phase", phase}}); }
}  // namespace

QCoro::Task<> ExitSequence::run() {
  return m_run.run([this] { return execute(); });
}

QCoro::Task<> ExitSequence::execute() {
  logPhase("prepare");
  const auto prepared = co_await outcomeOf(withTimeLimit(m_steps.prepare(m_preparing.begin()), m_limits.prepare));
  if (prepared.failure) {
    m_preparing.begin();  // what still runs of it ends
    logPhase("prepare_failed");
    if (m_warning.hasExpired()) {
      m_warning = QDeadlineTimer(m_limits.warning);
      m_steps.callOff();
      prepared.get();
    }
  } else {
    logPhase("prepared");
  }

  const auto ended = co_await outcomeOf(withTimeLimit(finalSteps(), m_limits.finalSteps));
  if (ended.failure) logPhase("watchdog");

  m_processEnding = true;
  co_await m_steps.process();
}

QCoro::Task<> ExitSequence::finalSteps() {
  for (const auto &[phase, step] : m_steps.finalSteps) {
    logPhase(phase);
    const auto done = co_await outcomeOf(step());
    if (done.failure) diagEvent("app.exit.step.failed", {{"phase", phase}, {"error_type", failureType(done.failure)}});
  }
}
