#include "app_log.h"
#include "app_state.h"
#include "connection.h"
#include "failure_type.h"
#include "port_probe.h"
#include "records/network_settings.h"

// The core's listener: the local port through which the traffic goes.

QCoro::Task<> SetupActionController::switchListener(bool running, Wanted current) {
  return m_transitionQueue.run([=, this] { return switchInTurn(running, current); });
}

QCoro::Task<> SetupActionController::switchInTurn(bool running, Wanted current) {
  if (!current())
    co_return diagEvent("connection.core_transition.skipped", {{"running", running}, {"reason", "stale_request"}});
  if (!running && !isCoreConnected()) co_return;  // no port is open then

  const auto switched =
      co_await whileWanted(m_exists, outcomeOf(running ? m_tools.api.startListener() : m_tools.api.stopListener()));
  if (switched.failure) {
    diagEvent("connection.core_transition.failed", {{"running", running},
                                                    {"error_type", failureType(switched.failure)},
                                                    {"error", failureText(switched.failure)}});
  } else {
    diagEvent("connection.core_transition.completed", {{"running", running}, {"success", *switched.value}});
  }
  if (!switched.get()) throw std::runtime_error(running ? "Core listener did not start" : "Core listener did not stop");
}

QCoro::Task<> SetupActionController::waitForLocalListener(int port, Wanted wanted) {
  const bool isTunAlone = port == 0 && !m_state.networkSettingProvider.read().systemProxy && effectiveTunEnabled();
  if (isTunAlone) co_return;
  const LocalPortProbeResult probe = co_await probeLocalPortReadiness(port, wanted);
  diagEvent("connection.listener.readiness", eventFields(probe));
  if (probe.status != LocalPortProbeStatus::ready && wanted())
    throw CoreMethodException("local_port_unavailable", "Local proxy endpoint is unavailable", eventFields(probe));
}

// After the core was restarted under a connection. The port is the one that it was told: the user may have chosen
// another one since, which follows.
QCoro::Task<> SetupActionController::restoreListener(int port, Wanted wanted) {
  const Wanted needed = [=, this] { return wanted() && !m_state.suspendProvider.read() && isRunningRequested(); };
  if (!needed()) co_return;
  const bool started = co_await whileWanted(m_exists, m_tools.api.startListener());
  if (!started) throw std::runtime_error("listener_restore_failed");
  if (needed()) co_await whileWanted(m_exists, waitForLocalListener(port, needed));
  if (needed() && m_state.isStartProvider.read()) m_state.connectionPendingProvider.set(false);
}
