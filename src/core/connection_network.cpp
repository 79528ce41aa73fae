#include <QCoroTimer>
#include <QElapsedTimer>

#include "app_log.h"
#include "app_state.h"
#include "connection.h"
#include "failure_type.h"
#include "records/settings.h"

// What happens to a connection when the network comes back after it was gone.

namespace {

constexpr auto reason = "physical_network_restored";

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
    diagEvent("network.recovery.cleanup.started", {{"reason", reason}, {"strategy", "resolver_reset"}});
    return outcomeOf(m_tools.api.resetConnections());
  }));
  if (reset.failure) diagEvent("network.recovery.resolver_reset.failed", {{"error_type", failureType(reset.failure)}});
  diagEvent("network.recovery.cleanup.completed", {{"reason", reason},
                                                   {"strategy", "resolver_reset"},
                                                   {"resolver_reset_succeeded", !reset.failure},
                                                   {"elapsed_ms", time.elapsed()}});
}
