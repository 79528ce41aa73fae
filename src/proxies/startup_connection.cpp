#include "startup_connection.h"

#include "app_state.h"
#include "connection.h"
#include "failure_type.h"
#include "proxy_groups.h"
#include "records/app_settings.h"
#include "selection_paths.h"
#include "time_limit.h"
#include "toast_host.h"

StartupConnection::StartupConnection(const ProxyController::Tools &tools, ProxyController &proxies,
                                     std::chrono::milliseconds testTime)
    : m_tools(tools), m_state(tools.state), m_proxies(proxies), m_testTime(testTime) {}

QCoro::Task<> StartupConnection::connectWhenTested(bool isTested) {
  const auto route = [this] {
    const Profile profile = m_state.currentProfileProvider.read().value_or(Profile());
    return std::tuple(profile.id, profile.url, profile.currentGroupName, profile.selectedMap,
                      m_state.patchClashConfigProvider.read().mode);
  };
  const Wanted mayConnect = [=, this, exists = Wanted(m_exists), sameConnection = m_tools.connection.presentRequest(),
                             before = route()] {
    return exists() && sameConnection() && m_state.appSettingProvider.read().autoRun &&
           m_tools.connection.isCoreConnected() && route() == before;
  };
  throwIfUnwanted(mayConnect);
  if (!isTested) co_await whileWanted(mayConnect, testNode());

  const auto connected = co_await whileWanted(m_exists, outcomeOf(m_tools.connection.autoConnect(mayConnect)));
  if (!connected.failure) co_return;
  diagEvent("connection.auto.failed", {{"error_type", failureType(connected.failure)}});
  // Whatever else keeps it from connecting has a dialog of its own.
  if (m_tools.connection.isPreparationPhase()) m_tools.toasts.showNow(qtTrId("autoRunFailed"));
}

QCoro::Task<> StartupConnection::testNode() {
  const Mode mode = m_state.patchClashConfigProvider.read().mode;
  const QList<Group> groups = m_state.groupsProvider.read();
  const Profile profile = m_state.currentProfileProvider.read().value_or(Profile());
  const Group *group = mode == Mode::global
                           ? findGroupByName(groups, "GLOBAL")
                           : chooseRuleModeGroup(groups, m_tools.connection.appliedMatchExit().value_or(QString()),
                                                 profile.currentGroupName.value_or(QString()));
  if (!group || mode == Mode::direct) co_return;

  diagEvent("connection.auto.probe_started");
  QCoro::Task<> test = m_proxies.testProxyDelay(group->name, group->testUrl.value_or(QString()));
  const auto tested = co_await outcomeOf(withTimeLimit(std::move(test), m_testTime, "startup_latency_timeout"));
  if (tested.failure) diagEvent("connection.auto.probe_failed", {{"error_type", failureType(tested.failure)}});
}
