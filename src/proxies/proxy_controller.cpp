#include "proxy_controller.h"

#include "app_state.h"
#include "records/app_settings.h"

#include "backend_nodes.h"
#include "connection.h"
#include "core_groups.h"
#include "event_references.h"
#include "failure_type.h"
#include "foreground_action_queue.h"
#include "group_members.h"
#include "preference_failure.h"
#include "profile_list.h"
#include "proxy_groups.h"
#include "toast_host.h"

ProxyController::ProxyController(const Tools &tools)
    : choicesProvider([this, &state = tools.state] {
        SelectedMap choices = state.selectedMapProvider.read();
        for (const QString &group : refusedGroupsProvider.read()) choices.remove(group);
        return choices;
      }),
      m_tools(tools),
      m_state(tools.state) {
  connect(&tools.foreground, &ForegroundActionQueue::changed, this, &ProxyController::networkChanged);
  connect(&tools.connection, &SetupActionController::connectionRequested, this, [this] {
    bumpRefreshCounters(true);
    refusedGroupsProvider.set({});
  });
}

SelectedProxyState ProxyController::leafOf(const QString &name) const {
  return resolveLeafProxy(name, m_state.groupsProvider.read(), choicesProvider.read());
}

void ProxyController::bumpRefreshCounters(bool full) {
  ++m_refreshCounter;
  if (full) ++m_selectionGeneration;
}

bool ProxyController::hasChosenSince(int generation) const {
  return std::any_of(m_lastSelections.begin(), m_lastSelections.end(),
                     [=](const Selection &selection) { return selection.generation > generation; });
}

void ProxyController::onNodeChosen(const QString &groupName, const QString &nodeName) {
  const Group *group = findGroupByName(m_state.groupsProvider.read(), groupName);
  if (!group || isChainProxyGroupName(nodeName)) return;
  const bool isAutomatic = isAutoTestGroupType(group->type);
  if (!isAutomatic && group->type != GroupType::Selector) return m_tools.toasts.show(qtTrId("notSelectedTip"));

  const bool isFixed = isAutomatic && m_state.selectedMapProvider.read().value(groupName) == nodeName;
  if (group->hidden != true && !isForOtherTraffic(groupName))
    changeProfile([&](Profile &profile) { profile.currentGroupName = groupName; });
  selectProxy(groupName, isFixed ? QString() : nodeName);
}

// Then pages go on showing the group that carries what fits no rule: a node chosen there takes effect.
bool ProxyController::isForOtherTraffic(const QString &groupName) const {
  const QString exit = m_tools.connection.appliedExit().value_or(QString());
  const auto way = groupsOnWay(exit, m_state.groupsProvider.read(), choicesProvider.read());
  const bool leadsToNode = !way.isEmpty() && !isSpecialTarget({.name = leafOf(exit).proxyName, .type = "node"});
  return leadsToNode && std::ranges::none_of(way, [&](const Group *group) { return group->name == groupName; });
}

void ProxyController::selectProxy(const QString &groupName, const QString &nodeName) {
  // While an account's first profile is on its way, its groups may be there already.
  if (isChainProxyGroupName(nodeName) || !m_state.currentProfileProvider.read()) return;
  changeProxy(groupName, nodeName);  // first: who hears of the profile's change asks whether it is the user's
  changeProfile([&](Profile &profile) { profile.selectedMap.insert(groupName, nodeName); });
}

void ProxyController::changeProfile(const std::function<void(Profile &)> &change) {
  const std::optional<Profile> profile = m_state.currentProfileProvider.read();
  if (!profile) return;
  Profile changed = *profile;
  change(changed);
  if (changed != *profile) detach(store(changed));
}

QCoro::Task<> ProxyController::store(Profile profile) {
  const auto stored = co_await whileWanted(m_exists, outcomeOf(m_tools.profiles.putProfile(profile)));
  if (stored.failure) m_tools.toasts.show(preferenceFailure("write", stored.failure).what());
}

void ProxyController::changeProxy(const QString &groupName, const QString &nodeName) {
  bumpRefreshCounters(true);
  refusedGroupsProvider.update([&](QStringList &groups) { groups.removeOne(groupName); });
  m_lastSelections[groupName] = {nodeName, m_selectionGeneration};
  m_waiting.removeOne(groupName);
  m_waiting.append(groupName);
  m_later.call("changeProxy", [this, generation = m_selectionGeneration] { detach(sendSelections(generation)); });
}

// Whoever has connected or disconnected meanwhile gives the core all choices with its next document.
QCoro::Task<> ProxyController::sendSelections(int generation) {
  const QStringList groups = std::exchange(m_waiting, {});
  if (generation != m_selectionGeneration) co_return;
  std::vector<QCoro::Task<>> tasks;
  for (const QString &group : groups) {
    const QString node = m_lastSelections[group].node;
    tasks.push_back(queue.run([=, this] { return applySelection(group, node); }));
  }
  for (QCoro::Task<> &task : tasks) co_await whileWanted(m_exists, std::move(task));
}

QCoro::Task<> ProxyController::applySelection(QString groupName, QString nodeName) {
  const auto isConnected = [this] { return m_state.coreStatusProvider.read() == CoreStatus::connected; };
  // A switch of the mode may have brought another node since.
  if (!isConnected() || m_state.selectedMapProvider.read().value(groupName) != nodeName) co_return;

  const Json fields{{"group_ref", shortDigestRef(groupName)}, {"node_ref", shortDigestRef(nodeName)}};
  const auto tell = [&](const char *event, const Json &more = Json::object()) {
    Json all = fields;
    all.update(more);
    diagEvent(event, all);
  };
  tell("proxy.selection.started");
  const auto changed = co_await whileWanted(m_exists, outcomeOf(changeProxyOnCore(groupName, nodeName)));
  if (changed.failure) {
    tell("proxy.selection.failed", failureFields(changed.failure));
    tellRefusal(groupName);
    // A document that breaks the core costs the connection too.
    if (isConnected() || isChained(groupName)) m_tools.toasts.show(qtTrId("hongKongSelectionFailed"));
    co_return;
  }
  const bool closeAll = m_state.appSettingProvider.read().closeConnections;
  const bool refreshed = co_await whileWanted(m_exists, refreshConnections(closeAll, fields, "manual_node_switch"));
  tell("proxy.selection.succeeded", {{"connection_refresh_succeeded", refreshed}});
}

// The choice stays for the next connection, but it isn't what is in use.
void ProxyController::tellRefusal(const QString &groupName) {
  refusedGroupsProvider.update([&](QStringList &groups) { groups.append(groupName); });
  m_tools.groups.scheduleGroupsUpdate();
}

// While the core takes over a document, it may still have been given the former choice with it.
QCoro::Task<> ProxyController::changeProxyOnCore(QString groupName, QString nodeName) {
  if (isChained(groupName)) co_return co_await m_tools.connection.bringCoreInStep();
  const ProxyChangeRequest change{.groupName = groupName, .proxyName = nodeName};
  const auto send = [change, &api = m_tools.api] { return api.changeProxy(change); };
  const QString refusal = co_await m_tools.connection.configurationQueue.run(send);
  if (refusal.isEmpty()) co_return;
  diagEvent("proxy.selection.rejected",
            {{"group_ref", shortDigestRef(groupName)}, {"node_ref", shortDigestRef(nodeName)}});
  throw std::runtime_error("proxy_selection_rejected");
}

// Then the user's own proxy is the last hop behind this node, which only a new document can say.
bool ProxyController::isChained(const QString &groupName) const {
  return groupName == "GLOBAL" && m_state.patchClashConfigProvider.read().mode == Mode::global &&
         m_state.appSettingProvider.read().activeChainProxy();
}

QCoro::Task<bool> ProxyController::refreshConnections(bool closeAll, Json fields, QString reason) {
  fields.update({{"close_connections", closeAll}, {"reason", reason}});
  const QString event = closeAll ? "connections.close_all." : "connections.reset.";
  diagEvent(event + "requested", fields);
  const auto refreshed = co_await whileWanted(
      m_exists, outcomeOf(closeAll ? m_tools.api.closeConnections() : m_tools.api.resetConnections()));
  if (refreshed.failure) fields["error_type"] = failureType(refreshed.failure);
  diagEvent(event + (refreshed.failure ? "failed" : "completed"), fields);
  m_state.checkIpNumProvider.update([](int &number) { ++number; });
  m_tools.groups.scheduleGroupsUpdate();
  co_return !refreshed.failure;
}
