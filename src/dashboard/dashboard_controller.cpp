#include "dashboard_controller.h"

#include <QRegularExpression>

#include "backend_nodes.h"
#include "connection.h"
#include "current_group.h"
#include "foreground_action_queue.h"
#include "group_members.h"
#include "node_selector_controller.h"
#include "proxies_controllers.h"
#include "proxy_controller.h"
#include "proxy_groups.h"
#include "records/app_settings.h"
#include "traffic_value.h"

DashboardController::DashboardController(AppState &state, SetupActionController &connection,
                                         ProxiesControllers &proxies, const ForegroundActionQueue &foreground,
                                         Computed<bool> &systemProxyPending,
                                         Computed<std::optional<DesktopProxyFailureKind>> &systemProxyObstacle)
    : m_state(state),
      m_connection(connection),
      m_proxies(proxies),
      m_foreground(foreground),
      m_systemProxyPending(systemProxyPending),
      m_systemProxyObstacle(systemProxyObstacle) {
  m_update.follow({&systemProxyPending, &systemProxyObstacle});
  m_update.follow(
      {&state.isStartProvider, &state.connectionPendingProvider, &state.suspendProvider, &state.sessionProvider,
       &state.currentProfileProvider, &state.groupsProvider, &state.appSettingProvider, &state.patchClashConfigProvider,
       &state.delayDataSourceProvider, &proxies.current.usedProvider, &proxies.nodes.backendNodesProvider,
       &proxies.nodes.isBackendNodeStatusAvailable, &state.loadingProvider(LoadingTag::subscriptionProfile)});
  connect(&foreground, &ForegroundActionQueue::changed, this, &DashboardController::changed);
  connect(&state.trafficsProvider, &AnyProvider::changed, this, &DashboardController::secondPassed);
  connect(&state.runTimeProvider, &AnyProvider::changed, this, &DashboardController::secondPassed);
}

QString DashboardController::bypass() const {
  const auto obstacle = m_systemProxyObstacle.read();
  return obstacle ? explanationOf(*obstacle) : QString();
}

QString DashboardController::status() const {
  if (suspended()) return "suspended";
  if (pending()) return m_foreground.isNetworkAvailable() ? "connecting" : "noNetwork";
  return started() ? "connected" : "disconnected";
}

QString DashboardController::runningTime() const {
  return formatRunningTime(started() ? m_state.runTimeProvider.read() : std::nullopt);
}

SelectedProxyState DashboardController::used() const { return m_proxies.current.usedProvider.read(); }

QString DashboardController::node() const {
  const bool isDirect = m_state.patchClashConfigProvider.read().mode == Mode::direct;
  const char *placeholder = isDirect ? "direct" : loading() ? "loading" : "proxiesEmpty";
  // Until somebody chooses, the core uses the first entry, which may be no node.
  const QString name = used().proxyName;
  return firstNonBlankText({isSubscriptionInfo(name) ? "--" : name, qtTrId(placeholder)});
}

// Two letters of the flags' own alphabet; the region's name alone shows none.
QString DashboardController::flag() const {
  static const QRegularExpression flag("[\\x{1F1E6}-\\x{1F1FF}]{2}");
  return flag.match(node()).captured();
}

// What was measured on the former network holds no longer.
std::optional<int> DashboardController::delay() const {
  const SelectedProxyState node = used();
  if (node.proxyName.isEmpty() || !m_foreground.isNetworkAvailable()) return {};
  return m_state.delayOf(node.proxyName, node.testUrl.value_or(QString()));
}

QVariant DashboardController::latency() const { return toQml(delay()); }

DashboardController::LatencyGrade DashboardController::latencyGrade() const {
  const int latency = delay().value_or(0);
  if (latency == 0) return LatencyGrade::untested;
  if (latency < 0) return LatencyGrade::failed;
  return latency <= 250 ? LatencyGrade::fast : latency <= 400 ? LatencyGrade::fair : LatencyGrade::slow;
}

QString DashboardController::latencyText() const {
  const int latency = delay().value_or(0);
  if (latency == 0) return qtTrId("notTested");
  return latency < 0 ? qtTrId("timeout") : qtTrId("referenceDelayValue").arg(latency);
}

QVariantMap DashboardController::rateOf(double Traffic::*direction) const {
  QList<double> history;
  for (const Traffic &second : m_state.trafficsProvider.read().items()) history.append(second.*direction);
  const TrafficValue now = TrafficValue::fromBytes(history.isEmpty() ? 0 : history.last());
  return {{"value", now.value}, {"unit", now.unit}, {"history", QVariant::fromValue(history)}};
}

QVariant DashboardController::nodeOnline() const { return onlineForView(m_proxies.nodes.statusOf(used().proxyName)); }

void DashboardController::chooseNode() { m_proxies.selector.openNodeSelectorDialog(); }

bool DashboardController::testable() const { return !m_proxies.controller.isNodeUnavailable(used().proxyName); }

// After an outage it is called without a press, and measures the group also if the node in use is down.
void DashboardController::testLatency() {
  if (!used().proxyName.isEmpty() && !m_testing) detach(runLatencyTest());
}

// The node in use may be one that the group reaches through others.
QCoro::Task<> DashboardController::runLatencyTest() {
  const SelectedProxyState node = used();
  QStringList names{node.proxyName};
  if (const Group *group = findGroupByName(m_state.groupsProvider.read(), m_proxies.current.carrierProvider.read()))
    for (const Proxy &member : group->all) names.append(member.name);
  names.removeDuplicates();
  const QString address = node.testUrl.value_or(QString());
  co_await m_testing.during(m_exists, m_proxies.controller.runGroupDelayTest(names, address));
}

void DashboardController::toggleConnection() { detach(m_connection.toggleConnection()); }
