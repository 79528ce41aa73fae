#include "app_log.h"
#include "app_state.h"
#include "configuration_apply.h"
#include "connection.h"
#include "core_control.h"
#include "core_groups.h"
#include "failure_as.h"
#include "replace_file.h"
#include "time_limit.h"

// How the core gets a new document, and what happens if it can't work with it.

QCoro::Task<> SetupActionController::applyConfiguration(ApplyOptions options) {
  options.stillWanted = [present = m_present, mine = options.stillWanted] { return present() && (!mine || mine()); };
  return applyInTurn(std::move(options));
}

QCoro::Task<> SetupActionController::bringCoreInStep(bool wasConnected) {
  const bool isLost = !isCoreConnected() && (m_endedWithCore || isRunningRequested());
  if (wasConnected && isLost) co_return co_await requestConnection(true, true);
  co_await whileWanted(m_exists, m_tools.control.start());
  co_await untilUndisturbed(m_exists, [this] { return applyConfiguration({.silent = true}); });
}

void SetupActionController::applySoon(bool force) {
  m_later.call("applyProfile", [=, this] { detach(applyAndTell(force)); });
}

QCoro::Task<> SetupActionController::applyAndTell(bool force) {
  if (m_state.coreStatusProvider.read() == CoreStatus::disconnected) co_return;  // it gets the document when needed
  const int port = m_state.patchClashConfigProvider.read().mixedPort;
  try {
    co_await whileWanted(m_exists, startAndApply({.force = force, .silent = true}));
  } catch (const std::exception &) {
    emit connectionFailed(std::current_exception(), port);
  }
}

QCoro::Task<> SetupActionController::startAndApply(ApplyOptions options) {
  co_await whileWanted(m_present, startCore(m_present));
  co_await applyConfiguration(options);
}

QCoro::Task<> SetupActionController::applyStartupConfiguration() {
  if (isRunningRequested() || !isCoreConnected()) co_return;
  const Wanted present = m_present;
  const auto applied = co_await whileWanted(m_exists, outcomeOf(applyConfiguration({})));
  if (!applied.failure || !present()) co_return;
  const bool hasProfile = m_state.currentProfileIdProvider.read().has_value();
  diagEvent("configuration.startup.degraded",
            coreFailureFields(applied.failure, {{"has_profile", hasProfile}, {"stage", m_failedStage}}));
}

QCoro::Task<> SetupActionController::applyInTurn(ApplyOptions options) {
  ++m_applies;
  const auto ended = qScopeGuard([this, exists = Wanted(m_exists)] {
    if (!exists()) return;
    --m_applies;
    endWithoutCore();
  });
  const auto apply = [=, this] { return applyWithRights(options); };
  co_await whileWanted(options.stillWanted, configurationQueue.run(apply));
}

QCoro::Task<> SetupActionController::applyWithRights(ApplyOptions options) {
  const Wanted wanted = options.stillWanted;
  const bool isStarting = m_state.coreStatusProvider.read() == CoreStatus::connecting;
  if (isStarting) co_await whileWanted(wanted, outcomeOf(m_tools.control.start(wanted)));
  const ApplyOutcome outcome = co_await whileWanted(wanted, applyProfileToCore(options));
  if (outcome == ApplyOutcome::handoffToCoreRestart) co_await applyAfterRestart(options);
}

QCoro::Task<ApplyOutcome> SetupActionController::applyProfileToCore(ApplyOptions options) {
  const AppliedConfiguration former = m_applied.read();
  const PatchClashConfig settings = m_state.patchClashConfigProvider.read();
  const bool runs = isRunningRequested() && !m_state.suspendProvider.read();
  ConfigurationApply apply(m_tools, options, runs, m_limits.stage);
  m_failedStage.clear();
  const auto applied = co_await whileWanted(m_exists, outcomeOf(apply.run(m_applied)));
  if (!applied.failure) {
    m_silences = 0;
    if (*applied.value == ApplyOutcome::completed) m_taken = settings;
    co_return *applied.value;
  }

  m_failedStage = apply.stage();
  if (hangsAtProfile(applied.failure) && m_state.isStartProvider.read()) countSilence();
  if (apply.hasTouchedCore() && options.stillWanted()) {
    const QString reason = failureAs<TimedOut>(applied.failure) ? "core_setup_timeout" : "core_setup_failed";
    co_await outcomeOf(apply.isFileSound() ? recoverConfiguration(former, reason, m_present) : m_tools.control.stop());
    if (!isCoreConnected()) m_coreLoss = applied.failure;
  } else if (apply.hasTouchedCore()) {
    m_applied.set({});  // what the core has isn't known
  }
  co_return applied.get();
}

// The core gets its rights for TUN only as a new process, which has no document yet.
QCoro::Task<> SetupActionController::applyAfterRestart(ApplyOptions options) {
  const Wanted present = m_present;
  const AppliedConfiguration former = m_applied.read();
  if (m_state.isStartProvider.read()) m_state.connectionPendingProvider.set(true);

  options.force = true;
  const auto applied = co_await whileWanted(present, outcomeOf(restartAndApply(options)));
  if (!applied.failure) co_return;
  m_state.authorizedTunEnableProvider.set(TunAuthorizationState::none);
  if (isCoreConnected()) co_await outcomeOf(recoverConfiguration(former, "authorization_reapply_failed", present));
  applied.get();
}

QCoro::Task<> SetupActionController::restartAndApply(ApplyOptions options) {
  const Wanted wanted = options.stillWanted;
  co_await whileWanted(wanted, m_tools.control.restartCore());
  const int port = m_state.patchClashConfigProvider.read().mixedPort;
  const ApplyOutcome outcome = co_await whileWanted(wanted, applyProfileToCore(options));
  if (outcome == ApplyOutcome::handoffToCoreRestart)
    throw std::runtime_error("configuration_authorization_handoff_repeated");
  co_await m_transitionQueue.run([=, this] { return restoreListener(port, wanted); });
}

// Brings the core back onto its file as it is now. A core that can't work with that either is ended.
QCoro::Task<> SetupActionController::recoverConfiguration(AppliedConfiguration former, QString reason, Wanted wanted) {
  QElapsedTimer time;
  time.start();
  const bool hasProfile = m_state.currentProfileIdProvider.read().has_value();
  diagEvent("configuration.recovery.started", {{"reason", reason}, {"has_profile", hasProfile}});
  const auto recovered = co_await whileWanted(wanted, outcomeOf(restartWithFile(wanted)));
  if (!recovered.failure) {
    m_applied.set(former);
    diagEvent("configuration.recovery.succeeded", {{"reason", reason}, {"elapsed_ms", time.elapsed()}});
    co_return;
  }
  const auto stopped = co_await whileWanted(m_exists, outcomeOf(m_tools.control.stop()));
  const Json fields{{"reason", reason}, {"elapsed_ms", time.elapsed()}, {"core_stopped", !stopped.failure}};
  diagEvent("configuration.recovery.failed", coreFailureFields(recovered.failure, fields));
  recovered.get();
}

QCoro::Task<> SetupActionController::restartWithFile(Wanted wanted) {
  co_await whileWanted(wanted, m_tools.control.restartCore());
  const QString path = m_tools.paths.coreConfigFilePath();
  if (!m_state.currentProfileIdProvider.read() && !QFile::exists(path)) replaceFile(path, "");
  co_await whileWanted(wanted, m_tools.groups.setUpCore());
  const int port = m_state.patchClashConfigProvider.read().mixedPort;
  co_await whileWanted(wanted, sendCoreParams());  // the file may be older than they are
  co_await whileWanted(wanted, m_tools.groups.updateGroups());
  co_await whileWanted(wanted, m_tools.groups.refreshProxyProviders());
  co_await m_transitionQueue.run([=, this] { return restoreListener(port, wanted); });
}

QCoro::Task<> SetupActionController::restartAndRestore() {
  ++m_restartsAsked;
  return m_restart.run([this] { return restartUntilCurrent(); });
}

QCoro::Task<> SetupActionController::restartUntilCurrent() {
  m_needsNewCore = true;
  for (int handled = 0; handled != m_restartsAsked;) {
    handled = m_restartsAsked;
    co_await whileWanted(m_exists,
                         isRunningRequested() ? submitConnectionRequest(true, true) : startAndApply({.force = true}));
  }
}

std::optional<QString> SetupActionController::appliedMatchExit() const {
  const auto current = m_state.currentProfileIdProvider.read();
  const AppliedConfiguration &applied = m_applied.read();
  if (!current || current != applied.profileId) return {};
  return applied.matchRuleExit;
}

std::optional<QString> SetupActionController::appliedExit() const {
  const bool isGlobal = m_state.patchClashConfigProvider.read().mode == Mode::global;
  const std::optional<QString> ofRules = appliedMatchExit();
  return ofRules && isGlobal ? m_applied.read().globalExit : ofRules;
}
