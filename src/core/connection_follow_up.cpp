#include "app_log.h"
#include "app_state.h"
#include "connection.h"
#include "failure_as.h"
#include "failure_type.h"
#include "records/network_settings.h"
#include "time_limit.h"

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
  if (!isRunningRequested())
    co_return appLog("update of the core's settings failed: " + failureText(updated.failure), LogLevel::warning);
  const bool isBack = co_await whileWanted(current, returnToTakenSettings(updated.failure));
  if (!isBack) co_await handleConnectionFailure(updated.failure);
}

static void putBack(PatchClashConfig &settings, const PatchClashConfig &former) {
  settings.tun = former.tun;
  settings.mixedPort = former.mixedPort;
  settings.allowLan = former.allowLan;
  settings.findProcessMode = former.findProcessMode;
  settings.mode = former.mode;
  settings.logLevel = former.logLevel;
  settings.ipv6 = former.ipv6;
  settings.tcpConcurrent = former.tcpConcurrent;
  settings.externalController = former.externalController;
  settings.unifiedDelay = former.unifiedDelay;
  settings.geoAutoUpdate = former.geoAutoUpdate;
  settings.geoUpdateInterval = former.geoUpdateInterval;
}

// A setting that the core refuses doesn't cost the connection. False if that is lost all the same.
QCoro::Task<bool> SetupActionController::returnToTakenSettings(std::exception_ptr refusal) {
  const bool hasCoreAnswered = isCoreConnected() && !failureAs<TimedOut>(refusal);
  if (!hasCoreAnswered || !m_taken || updateParamsOf(*m_taken) == m_state.updateParamsProvider.read()) co_return false;
  diagEvent("connection.settings.refused", coreFailureFields(refusal));
  m_state.patchClashConfigProvider.update([this](PatchClashConfig &settings) { putBack(settings, *m_taken); });
  m_later.cancel("updateConfig");
  const auto send = [this] { return sendCoreParams(); };
  const auto sent = co_await whileWanted(m_exists, outcomeOf(configurationQueue.run(send)));
  if (sent.failure) co_return false;
  forgetLostRight(refusal);
  m_tools.surroundings.tellUser(qtTrId("chainProxyApplyFailed"));
  co_return true;
}

void SetupActionController::cancelCoreParamsFollowUp() {
  m_later.cancel("updateConfig");
  m_taken = m_state.patchClashConfigProvider.read();
}

QCoro::Task<> SetupActionController::updateCore(Wanted current) {
  const bool isDone = co_await whileWanted(current, patchCore(current));
  if (isDone) co_return;
  ++m_applies;
  const auto applied =
      co_await whileWanted(m_exists, outcomeOf(applyAfterRestart({.silent = true, .stillWanted = current})));
  --m_applies;
  if (!applied.failure || !current()) endWithoutCore();
  applied.get();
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
  PatchClashConfig settings = m_state.patchClashConfigProvider.read();
  settings.tun.enable = effectiveTunEnabled();
  const UpdateParams params = updateParamsOf(settings);
  const QString refusal = co_await whileWanted(m_exists, m_tools.api.updateConfig(params));
  if (!refusal.isEmpty()) throw std::runtime_error(refusal.toStdString());
  m_taken = settings;
}
