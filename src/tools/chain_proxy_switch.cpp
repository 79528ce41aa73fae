#include "chain_proxy_switch.h"

#include "app_state.h"
#include "records/app_settings.h"

#include "connection.h"
#include "failure_type.h"
#include "proxy_controller.h"
#include "proxy_groups.h"

// Choices of nodes and switches of the mode wait for it.
QCoro::Task<ChainProxyOutcome> ChainProxySwitch::use(std::optional<QString> name) {
  return m_tools.proxies.queue.run([=, this] { return useInTurn(name); });
}

QCoro::Task<ChainProxyOutcome> ChainProxySwitch::useInTurn(std::optional<QString> name) {
  const std::optional<QString> former = m_state.appSettingProvider.read().activeChainProxyName;
  const bool wasConnected = m_state.isStartProvider.read();
  const auto applied = co_await whileWanted(m_exists, outcomeOf(apply(name, false)));
  if (applied.failure) diagEvent("chain_proxy.apply.failed", failureFields(applied.failure));
  if (!applied.failure && (!name || co_await whileWanted(m_exists, isReachable()))) {
    // What is open still leaves the former way.
    if (wasConnected) co_await whileWanted(m_exists, m_tools.proxies.refreshConnections(true, {}, "chain_proxy"));
    co_return ChainProxyOutcome::done;
  }
  const auto restored = co_await whileWanted(m_exists, outcomeOf(apply(former, wasConnected)));
  if (restored.failure) {
    diagEvent("chain_proxy.rollback.failed", failureFields(restored.failure));
    co_return ChainProxyOutcome::broken;
  }
  co_return applied.failure ? ChainProxyOutcome::refused : ChainProxyOutcome::unreachable;
}

QCoro::Task<> ChainProxySwitch::apply(std::optional<QString> name, bool wasConnected) {
  m_state.appSettingProvider.update([&](AppSettingProps &settings) { settings.activeChainProxyName = name; });
  co_await m_tools.connection.bringCoreInStep(wasConnected);
}

QCoro::Task<bool> ChainProxySwitch::isReachable() {
  const QString testUrl = m_state.appSettingProvider.read().testUrl;
  const auto tested = co_await outcomeOf(m_tools.api.asyncTestDelay(testUrl, chainProxyName));
  if (tested.failure) {
    diagEvent("chain_proxy.validation.failed", failureFields(tested.failure));
    co_return false;
  }
  const Delay answer = *tested.value;
  const bool isReachable = answer.successful != false && answer.value.value_or(0) > 0;
  diagEvent("chain_proxy.validation.completed", {{"success", isReachable}, {"delay_ms", answer.value}});
  co_return isReachable;
}
