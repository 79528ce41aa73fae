#include "app_log.h"
#include "app_state.h"
#include "connection.h"
#include "failure_type.h"
#include "records/settings.h"

// What the connection does by itself when settings or state change.

static auto bypassSettings(const NetworkProps &network) {
  return std::tuple(network.bypassDomainRouting, network.bypassDomainDns, network.bypassDomain);
}

void SetupActionController::followSettings() {
  const auto mode = [this] { return m_state.patchClashConfigProvider.read().mode; };
  m_state.patchClashConfigProvider.listen(&PatchClashConfig::tun, this, [this](auto, auto) { ++m_listenerRevision; });
  m_state.patchClashConfigProvider.listen(&PatchClashConfig::mode, this, [this](auto, auto) {
    if (m_state.networkSettingProvider.read().bypassDomainRouting) applySoon(true);
  });
  m_state.networkSettingProvider.listen(&bypassSettings, this, [this, mode](const auto &previous, const auto &next) {
    const bool isRouted = std::get<0>(previous) || std::get<0>(next);
    if (isRouted && mode() == Mode::rule) applySoon(true);
  });
  m_state.updateParamsProvider.listen(this, [this](const auto &, const auto &) {
    m_later.call("updateConfig", [this] { detach(followUpCoreParams()); });
  });
  m_state.suspendProvider.listen(this, [this](bool, bool) {
    if (isRunningRequested()) detach(requestConnection(true));
  });
  m_state.currentProfileIdProvider.listen(this, [this](auto, auto) {
    QMetaObject::invokeMethod(this, &SetupActionController::takeOverProfile, Qt::QueuedConnection);
  });
  m_state.coreStatusProvider.listen(this, [this](CoreStatus, CoreStatus status) {
    if (status != CoreStatus::connected) m_applied.set({});  // a new process has no document
    endWithoutCore();
  });
}

// The figures belong to the former profile.
void SetupActionController::takeOverProfile() {
  m_state.delayDataSourceProvider.set({});
  m_state.requestsProvider.set(BoundedList<TrackerInfo>(500));
  detach(applyAndTell(false));  // whoever chose it may have given it to the core already
}

QCoro::Task<> SetupActionController::followUpCoreParams() {
  const Wanted current = m_present;
  const auto update = [=, this] { return updateCore(current); };
  const auto updated = co_await whileWanted(current, outcomeOf(configurationQueue.run(update)));
  if (!updated.failure) co_return;
  if (isRunningRequested())
    co_await handleConnectionFailure(updated.failure);
  else
    appLog("update of the core's settings failed: " + failureText(updated.failure), LogLevel::warning);
}

QCoro::Task<> SetupActionController::updateCore(Wanted current) {
  const bool isDone = co_await whileWanted(current, patchCore(current));
  if (isDone) co_return;
  ++m_applies;
  const auto applied =
      co_await whileWanted(m_exists, outcomeOf(applyAfterRestart({.silent = true, .stillWanted = current})));
  --m_applies;
  if (applied.failure && current()) co_return co_await handleConnectionFailure(applied.failure);
  endWithoutCore();
}

// False if the core has to be restarted before it can carry TUN.
QCoro::Task<bool> SetupActionController::patchCore(Wanted current) {
  // Without a document it gets all settings with the next one.
  if (!current() || !isCoreConnected() || !m_applied.read().digest) co_return true;
  if (isRunningRequested()) {
    const Wanted sameTun = [=, this, revision = m_listenerRevision] {
      return current() && revision == m_listenerRevision;
    };
    const bool hasRights =
        co_await whileWanted(current, m_tools.surroundings.authorizeTun(m_state.tunActiveProvider.read(), sameTun));
    if (!sameTun()) co_return true;  // the newer settings follow
    if (!hasRights) co_return false;
  }
  co_await whileWanted(current, sendCoreParams());
  m_state.checkIpNumProvider.update([](int &number) { ++number; });
  co_return true;
}

QCoro::Task<> SetupActionController::sendCoreParams() {
  UpdateParams params = m_state.updateParamsProvider.read();
  params.tun.enable = effectiveTunEnabled();
  const QString refusal = co_await m_tools.api.updateConfig(params);
  if (!refusal.isEmpty()) throw std::runtime_error(refusal.toStdString());
}
