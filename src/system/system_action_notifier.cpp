#include "system_action_notifier.h"

#include "app_state.h"
#include "records/settings.h"

#include "app_log.h"
#include "failure_as.h"
#include "failures.h"

void SystemActionNotifier::toggleSystemProxy() {
  const bool previous = m_state.networkSettingProvider.read().systemProxy;
  diagEvent("system_proxy.toggle.requested", {{"previous", previous}, {"next", !previous}});
  m_state.networkSettingProvider.update([&](NetworkProps &network) { network.systemProxy = !previous; });
}

void SystemActionNotifier::toggleTun() {
  const bool previous = m_state.tunActiveProvider.read();
  diagEvent("tun.toggle.requested", {{"previous", previous}, {"next", !previous}});
  auto &authorization = m_state.authorizedTunEnableProvider;
  // Who refused the rights once may think better of it.
  if (!previous && authorization.read() == TunAuthorizationState::unauthorized)
    authorization.set(TunAuthorizationState::none);
  m_state.patchClashConfigProvider.update([&](PatchClashConfig &core) { core.tun.enable = !previous; });
}

QCoro::Task<> SystemActionNotifier::setLaunchAtLogin(bool enabled) {
  const auto persist = [this](bool enabled) { return persistLaunchAtLogin(enabled); };
  const auto done = co_await whileWanted(m_exists, outcomeOf(m_launchAtLogin.change(enabled, persist)));
  if (!done.failure) co_return diagEvent("autostart.changed", {{"enabled", enabled}});
  if (const auto *refusal = failureAs<AutoLaunchException>(done.failure)) {
    diagEvent("autostart.failed", {{"code", refusal->code()}, {"requested_enabled", enabled}});
    if (refusal->code() == "rollbackFailed") co_await whileWanted(m_exists, outcomeOf(refreshLaunchAtLogin()));
  }
  done.get();
}

QCoro::Task<> SystemActionNotifier::toggleLaunchAtLogin() {
  co_await whileWanted(m_exists, refreshLaunchAtLogin());
  co_await setLaunchAtLogin(!m_state.appSettingProvider.read().autoLaunch);
}

QCoro::Task<> SystemActionNotifier::refreshLaunchAtLogin() {
  const bool enabled = co_await whileWanted(m_exists, m_launchAtLogin.read());
  m_state.appSettingProvider.update([&](AppSettingProps &settings) { settings.autoLaunch = enabled; });
}

// The switch follows only once the new value is on the disk.
QCoro::Task<> SystemActionNotifier::persistLaunchAtLogin(bool enabled) {
  Config config = m_state.configProvider.read();
  config.appSettingProps.autoLaunch = enabled;
  co_await whileWanted(m_exists, m_store.saveConfig(config));
  m_state.appSettingProvider.update([&](AppSettingProps &settings) { settings.autoLaunch = enabled; });
}
