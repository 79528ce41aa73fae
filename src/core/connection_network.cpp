#include <QCoroTimer>
#include <QElapsedTimer>

#include "app_log.h"
#include "app_state.h"
#include "connection.h"
#include "failure_type.h"
#include "records/network_settings.h"

// What happens to a connection when the network comes back after it was gone.

namespace {

constexpr auto reason = "physical_network_restored";
constexpr auto strategy = "resolver_reset_then_diagnose";
const QString deadNode = "W-NODE-05";

// A recovery ends as soon as one of these holds; the first names it in the event log.
using SkipRules = std::vector<std::pair<const char *, std::function<bool()>>>;

std::optional<QString> firstMatch(const SkipRules &rules) {
  for (const auto &[name, holds] : rules)
    if (holds()) return name;
  return {};
}

void throwIfSkipped(const SkipRules &rules) {
  const auto skipReason = firstMatch(rules);
  if (!skipReason) return;
  diagEvent("network.recovery.skipped",
            {{"reason", reason}, {"strategy", "repair_reset_diagnose"}, {"skip_reason", *skipReason}});
  throw SupersededRequest();
}

}  // namespace

QCoro::Task<> SetupActionController::handlePhysicalAvailability(bool available) {
  const std::optional<bool> previous = std::exchange(m_physicalNetworkAvailable, available);
  if (previous == available) co_return;
  const Wanted sameEvent = m_events.begin();
  diagEvent("network.physical_availability.changed",
            {{"available", available}, {"previous", previous ? Json(*previous) : Json()}});
  if (previous == false && available) co_await recoverNetwork(sameEvent);
}

QCoro::Task<> SetupActionController::recoverNetwork(Wanted sameEvent) {
  const auto settings = [&state = m_state] {
    return std::tuple(state.currentProfileIdProvider.read(), state.patchClashConfigProvider.read(),
                      state.networkSettingProvider.read(), state.selectedMapProvider.read());
  };
  const SkipRules rules{
      {"newer_network_or_connection_event", [=] { return !sameEvent(); }},
      {"connection_request_changed", [this] { return !isRunningRequested(); }},
      {"configuration_changed", [=, before = settings()] { return settings() != before; }},
      {"proxy_not_running", [this] { return !m_state.isStartProvider.read(); }},
      {"connection_pending", [this] { return m_state.connectionPendingProvider.read(); }},
      {"connection_suspended", [this] { return m_state.suspendProvider.read(); }},
      {"core_not_connected", [this] { return !isCoreConnected(); }},
  };
  throwIfSkipped(rules);
  co_await whileWanted(m_exists, QCoro::sleepFor(m_limits.settle));
  throwIfSkipped(rules);
  if (m_state.networkSettingProvider.read().systemProxy) {
    co_await whileWanted(m_exists, m_tools.surroundings.repairSystemProxy());
    throwIfSkipped(rules);
  }

  QElapsedTimer time;
  time.start();
  const auto reset = co_await whileWanted(m_exists, m_transitionQueue.run([=, this] {
    throwIfSkipped(rules);
    diagEvent("network.recovery.cleanup.started", {{"reason", reason}, {"strategy", strategy}});
    return outcomeOf(m_tools.api.resetConnections());
  }));
  if (reset.failure) diagEvent("network.recovery.resolver_reset.failed", {{"error_type", failureType(reset.failure)}});
  throwIfSkipped(rules);

  diagEvent("network.recovery.diagnostic.started", {{"reason", reason}, {"connection_failure_code", deadNode}});
  auto diagnosed = co_await whileWanted(m_exists, outcomeOf(m_tools.surroundings.diagnoseNetwork()));
  if (diagnosed.failure) {
    diagEvent("network.recovery.failed", {{"reason", reason},
                                          {"strategy", "network_diagnostic"},
                                          {"elapsed_ms", time.elapsed()},
                                          {"error_type", failureType(diagnosed.failure)}});
    co_return;
  }
  throwIfSkipped(rules);

  // What is open would wait for a node that doesn't answer.
  const bool isInvalid = *diagnosed.value == deadNode;
  Outcome<void> closed;
  if (isInvalid)
    closed = co_await whileWanted(m_exists, m_transitionQueue.run([=, this] {
      throwIfSkipped(rules);
      m_tools.surroundings.testLatency();
      return outcomeOf(m_tools.api.closeConnections());
    }));
  if (closed.failure)
    diagEvent("network.recovery.connection_close.failed", {{"error_type", failureType(closed.failure)}});
  diagEvent("network.recovery.cleanup.completed", {{"reason", reason},
                                                   {"strategy", strategy},
                                                   {"diagnostic_code", *diagnosed.value},
                                                   {"connection_invalid", isInvalid},
                                                   {"close_attempted", isInvalid},
                                                   {"close_succeeded", isInvalid && !closed.failure},
                                                   {"resolver_reset_succeeded", !reset.failure},
                                                   {"elapsed_ms", time.elapsed()}});

  // After sleep the network may need longer than that, and in a hotel its guest has to sign in first. Until another
  // test the user would read that his node doesn't answer.
  const Wanted wanted = [=, exists = Wanted(m_exists)] { return exists() && !firstMatch(rules); };
  while (diagnosed.value == deadNode) {
    co_await whileWanted(wanted, QCoro::sleepFor(12 * m_limits.settle));
    diagnosed = co_await whileWanted(wanted, outcomeOf(m_tools.surroundings.diagnoseNetwork()));
  }
  m_tools.surroundings.testLatency();
}
