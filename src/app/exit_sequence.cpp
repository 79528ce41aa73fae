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
  const SharedResult<> preparing(m_steps.prepare(m_preparing.begin()));
  do {
    co_await outcomeOf(withTimeLimit(preparing.join(), m_limits.prepare));
  } while (!preparing.isReady() && m_steps.isUserAsked());
  preparing.fail(TimedOut(m_limits.prepare));  // unless it is ready
  const auto prepared = co_await outcomeOf(preparing.join());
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
