/*
 * Runs the dialog in which the nodes of one group are listed, searched and sorted. Opening it
 * resets the view and calls update(), which takes the present groups, picks the one to show and
 * hands the names to the row models, whose callbacks supply the other values. A new query or sort
 * order goes through orderNodes() alone and leaves the groups as they are. The filtering and
 * sorting itself is in orderedNodes(), which knows nothing of the controller's state.
 */
#include "node_selector_controller.h"

#include "app_state.h"
#include "dialogs.h"
#include "proxy_groups.h"
#include "shown_groups.h"
#include "typed_text.h"

// The callbacks for type, node and fixed dereference the group they find by name, so each name in
// m_groupRows must exist in m_groups. That is why update() replaces m_groups before it sets the
// names.
NodeSelectorController::NodeSelectorController(const Tools &tools, const CurrentGroup &current, Dialogs &dialogs)
    : NodeListController(tools),
      m_current(current),
      m_dialogs(dialogs),
      m_groupRows({{"type", [this](const QString &name) { return int(findGroupByName(m_groups, name)->type); }},
                   {"node", [this](const QString &name) { return usedMember(*findGroupByName(m_groups, name)); }},
                   {"fixed", [this](const QString &name) { return isFixed(*findGroupByName(m_groups, name)); }},
                   {"selected", [this](const QString &name) { return name == m_group.name; }},
                   {"carrier", [this](const QString &name) { return name == carrier(); }}}) {
  m_update.follow({&current.carrierProvider});
  m_state.sortNumProvider.listen(this, [this](int, int) {
    if (m_shown) orderNodes();
  });
}

void NodeSelectorController::openNodeSelectorDialog() {
  if (!m_shown) detach(showDialog());
}

QCoro::Task<> NodeSelectorController::showDialog() {
  // Set before the first co_await, so that a second call of openNodeSelectorDialog() does nothing
  // while the dialog is open.
  m_shown = true;
  m_chosenGroup.clear();
  m_query.clear();
  m_sort = NodeSort::original;
  // With an empty former group, update() sees a change, so it orders the nodes and emits
  // groupShown() even if the same group as last time comes up.
  m_group = {};
  update();
  const QVariantMap properties{{"selector", QVariant::fromValue(this)}};
  co_await whileWanted(m_exists, m_dialogs.show("Tarsil/Proxies/NodeSelectorDialog.qml", properties));
  m_shown = false;
}

void NodeSelectorController::update() {
  m_groups = shownGroups(m_state);
  const Group *current = findGroupByName(m_groups, m_chosenGroup);
  // Nothing has been chosen yet, or the chosen group is no longer among those shown.
  if (!current)
    current = pickCurrentGroup(m_groups, m_state.currentProfileProvider.read().value_or(Profile()), m_groups);
  const Group before = std::exchange(m_group, current ? *current : Group());
  QStringList names;
  for (const Group &group : m_groups) names.append(group.name);
  m_groupRows.setNames(names);
  // The order is rebuilt only for another group or other members; otherwise the rows keep their
  // places and just refresh their values.
  if (m_group.all != before.all || m_group.name != before.name) {
    m_members.clear();
    for (const Proxy &member : m_group.all) m_members.append(member.name);
    orderNodes();
  } else {
    m_nodeRows.refresh();
  }
  emit changed();
  if (m_group.name != before.name) emit groupShown();
}

void NodeSelectorController::orderNodes() {
  const auto delayOf = [this](const QString &name) { return m_state.delayOf(name, testUrl()); };
  m_nodeRows.setNames(orderedNodes(m_members, m_query, m_sort, delayOf));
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

QStringList orderedNodes(const QStringList &names, const QString &query, NodeSelectorController::NodeSort sort,
                         const std::function<std::optional<int>(const QString &)> &delayOf) {
  using NodeSort = NodeSelectorController::NodeSort;
  QStringList found = names;
  found.removeIf([wanted = query.trimmed()](const QString &name) { return !isFoundBy(wanted, name); });
  if (sort == NodeSort::original) return found;

  // Stands in for a missing, zero or negative delay, and is small enough to be negated as an int.
  constexpr int slowest = 1 << 30;
  QList<std::tuple<int, QString, qsizetype>> keys;  // the last is its place, which decides between equals
  for (const QString &name : found) {
    const int delay = sort == NodeSort::name ? 0 : delayOf(name).value_or(0);
    const int key = delay > 0 ? delay : slowest;
    // Descending order negates the key: 300 ms becomes -300 and comes before -80, and nodes
    // without a latency come first of all. When sorting by name, the first keys are all equal, so
    // the lower-case name decides.
    keys.append({sort == NodeSort::delayDescending ? -key : key, sort == NodeSort::name ? name.toLower() : QString(),
                 keys.size()});
  }
  std::sort(keys.begin(), keys.end());
  QStringList ordered;
  for (const auto &key : keys) ordered.append(found[std::get<2>(key)]);
  return ordered;
}
