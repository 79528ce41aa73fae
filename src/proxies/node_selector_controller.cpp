#include "node_selector_controller.h"

#include "app_log.h"
#include "backend_nodes.h"
#include "dialogs.h"
#include "failure_type.h"
#include "node_regions.h"
#include "proxy_controller.h"
#include "proxy_groups.h"
#include "shown_groups.h"
#include "toast_host.h"

static QVariant toQml(XboardNodeDisplayStatus status) {
  return status == XboardNodeDisplayStatus::unknown ? QVariant() : status == XboardNodeDisplayStatus::online;
}

NodeSelectorController::NodeSelectorController(const AppState &state, const BackendNodes &backendNodes,
                                               ProxyController &controller, Dialogs &dialogs, ToastHost &toasts,
                                               const ProxiesSurroundings &surroundings)
    : m_state(state),
      m_backendNodes(backendNodes),
      m_controller(controller),
      m_dialogs(dialogs),
      m_toasts(toasts),
      m_surroundings(surroundings),
      m_groupRows({{"type", [this](const QString &name) { return int(findGroupByName(m_groups, name)->type); }},
                   {"node", [this](const QString &name) { return usedMember(*findGroupByName(m_groups, name)); }},
                   {"selected", [this](const QString &name) { return name == m_group.name; }}}),
      m_nodeRows({{"flag", &nodeFlagText},
                  {"delay",
                   [this](const QString &name) {
                     const std::optional<int> delay = m_state.delayOf(name, testUrl());
                     return delay ? QVariant(*delay) : QVariant();
                   }},
                  {"online", [this](const QString &name) { return toQml(m_backendNodes.statusOf(leafOf(name))); }},
                  {"available", [this](const QString &name) { return !m_controller.isNodeUnavailable(name); }},
                  {"selected", [this](const QString &name) { return name == usedMember(m_group); }}}) {
  m_soon.setSingleShot(true);
  m_soon.setInterval(0);
  connect(&m_soon, &QTimer::timeout, this, &NodeSelectorController::update);
  const std::initializer_list<const AnyProvider *> sources{&state.currentGroupsStateProvider,
                                                           &state.groupsProvider,
                                                           &state.currentProfileProvider,
                                                           &state.delayDataSourceProvider,
                                                           &state.appSettingProvider,
                                                           &state.sessionProvider,
                                                           &state.offlineModeProvider,
                                                           &state.loadingProvider(LoadingTag::subscriptionProfile),
                                                           &backendNodes.isBackendNodeStatusAvailable,
                                                           &backendNodes.backendNodesProvider};
  for (const AnyProvider *source : sources)
    connect(source, &AnyProvider::changed, this, [this] {
      if (m_shown && !m_soon.isActive()) m_soon.start();
    });
  state.sortNumProvider.listen(this, [this](int, int) {
    if (m_shown) orderNodes();
  });
}

void NodeSelectorController::openNodeSelectorDialog() {
  if (!m_shown) detach(showDialog());
}

QCoro::Task<> NodeSelectorController::showDialog() {
  m_shown = true;
  m_chosenGroup.clear();
  m_query.clear();
  m_sort = NodeSort::original;
  m_group = {};
  update();
  const QVariantMap properties{{"selector", QVariant::fromValue(this)}};
  co_await whileWanted(m_exists, m_dialogs.show("Tarsil/Proxies/NodeSelectorDialog.qml", properties));
  m_shown = false;
}

void NodeSelectorController::update() {
  const auto profile = m_state.currentProfileProvider.read().value_or(Profile());
  m_groups = shownGroups(m_state);
  const Group *current =
      pickCurrentGroup(m_groups, firstNonBlankText({m_chosenGroup, profile.currentGroupName.value_or(QString())}));
  const Group before = std::exchange(m_group, current ? *current : Group());
  QStringList names;
  for (const Group &group : m_groups) names.append(group.name);
  m_groupRows.setNames(names);
  if (m_group.all != before.all || m_group.name != before.name)
    orderNodes();
  else
    m_nodeRows.refresh();
  emit changed();
  if (m_group.name != before.name) emit groupShown();
}

void NodeSelectorController::orderNodes() {
  QStringList names;
  names.reserve(m_group.all.size());
  for (const Proxy &member : m_group.all) names.append(member.name);
  m_nodeRows.setNames(
      orderedNodes(names, m_query, m_sort, [this](const QString &name) { return m_state.delayOf(name, testUrl()); }));
  emit changed();
}

void NodeSelectorController::chooseGroup(const QString &name) {
  m_chosenGroup = name;
  m_query.clear();
  update();
}

void NodeSelectorController::setQuery(const QString &query) {
  if (query == m_query) return;
  m_query = query;
  orderNodes();
}

void NodeSelectorController::setSort(NodeSort sort) {
  m_sort = sort;
  orderNodes();
}

void NodeSelectorController::chooseNode(const QString &name) { m_controller.onNodeChosen(m_group.name, name); }

void NodeSelectorController::testNode(const QString &name) { detach(m_controller.testProxyDelay(name, testUrl())); }

void NodeSelectorController::testGroup() {
  if (!m_testing && testable()) detach(runGroupTest());
}

QCoro::Task<> NodeSelectorController::runGroupTest() {
  QStringList names;
  for (const Proxy &member : m_group.all)
    if (!m_controller.isNodeUnavailable(member.name)) names.append(member.name);
  m_testing = true;
  emit changed();
  const auto tested = co_await whileWanted(m_exists, outcomeOf(m_controller.runGroupDelayTest(names, testUrl())));
  m_testing = false;
  emit changed();
  tested.get();
}

void NodeSelectorController::refreshNodes() {
  if (refreshable()) detach(runRefresh());
}

// It brings a new session of the same account.
QCoro::Task<> NodeSelectorController::runRefresh() {
  const auto account = m_state.ruleAccountKeyProvider.read();
  m_refreshing = true;
  emit changed();
  const auto loaded = co_await whileWanted(m_exists, outcomeOf(m_surroundings.reloadSubscriptionInfo()));
  m_refreshing = false;
  emit changed();
  if (loaded.failure) appLog("refresh latest nodes failed: " + failureText(loaded.failure), LogLevel::warning);
  if (m_shown && account == m_state.ruleAccountKeyProvider.read())
    m_toasts.show(loaded.value == true ? qtTrId("nodeUpdateSuccess") : qtTrId("requestFailed"));
}

bool NodeSelectorController::loading() const { return m_state.loadingProvider(LoadingTag::subscriptionProfile).read(); }

bool NodeSelectorController::testable() const {
  return std::any_of(m_group.all.begin(), m_group.all.end(),
                     [this](const Proxy &member) { return !m_controller.isNodeUnavailable(member.name); });
}

bool NodeSelectorController::refreshable() const {
  return m_surroundings.reloadSubscriptionInfo && m_state.sessionProvider.read() && !m_refreshing &&
         !m_state.offlineModeProvider.read();
}

QString NodeSelectorController::usedMember(const Group &group) const {
  return effectiveGroupMember(group, m_state.selectedMapProvider.read().value(group.name));
}

QString NodeSelectorController::leafOf(const QString &name) const {
  return resolveLeafProxy(name, m_state.groupsProvider.read(), m_state.selectedMapProvider.read()).proxyName;
}

int NodeSelectorController::selectedRow() const { return int(m_nodeRows.names().indexOf(usedMember(m_group))); }

QStringList orderedNodes(const QStringList &names, const QString &query, NodeSelectorController::NodeSort sort,
                         const std::function<std::optional<int>(const QString &)> &delayOf) {
  using NodeSort = NodeSelectorController::NodeSort;
  QStringList found = names.filter(query.trimmed(), Qt::CaseInsensitive);
  if (sort == NodeSort::original) return found;

  constexpr int slowest = 1 << 30;
  QList<std::tuple<int, QString, qsizetype>> keys;  // the last is its place, which decides between equals
  for (const QString &name : found) {
    const int delay = sort == NodeSort::name ? 0 : delayOf(name).value_or(0);
    const int key = delay > 0 ? delay : slowest;
    keys.append({sort == NodeSort::delayDescending ? -key : key, sort == NodeSort::name ? name.toLower() : QString(),
                 keys.size()});
  }
  std::sort(keys.begin(), keys.end());
  QStringList ordered;
  for (const auto &key : keys) ordered.append(found[std::get<2>(key)]);
  return ordered;
}
