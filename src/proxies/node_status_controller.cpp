/*
 * Fills the page of nodes. update() copies the current group and its members, then derives the
 * availability and the number of regions from what the backend lists. That list is fetched by
 * load(), which is handed to m_page; a change of session and the end of a refresh request it
 * again.
 */
#include "node_status_controller.h"

#include "app_state.h"
#include "backend_nodes.h"
#include "group_members.h"
#include "node_map_controller.h"
#include "node_regions.h"

NodeStatusController::NodeStatusController(const Tools &tools, const CurrentGroup &current, NodeMapController &map,
                                           const Services &services)
    : NodeListController(tools, {{"tags", [this](const QString &name) { return tagsOf(name); }},
                                 {"rate",
                                  [this](const QString &name) {
                                    const auto list = m_tools.backendNodes.backendNodesProvider.read();
                                    const ServerNode *node = list->findServerNodeForProxy(name);
                                    return nodeRateText(node ? std::optional(node->rate) : std::nullopt);
                                  }}}),
      m_current(current),
      m_map(map),
      m_page(services, PageLabel::proxies, {.load = [this](Wanted wanted) { return load(wanted); }}) {
  m_update.follow({&m_state.currentPageLabelProvider, &current.nodesProvider});
  m_state.sessionProvider.listen(this, [this](const auto &, const auto &) { m_page.requestReload(); });
  // A refresh that failed mustn't leave former statuses.
  connect(this, &NodeListController::changed, this, [this] {
    // changed() is emitted for many reasons, so the former value is kept to catch just the step
    // from refreshing to not refreshing. It has to be the base class's refreshing(): the override
    // also counts m_loading, so the end of each load would request the next one.
    const bool isRefreshing = NodeListController::refreshing();
    if (std::exchange(m_wasRefreshing, isRefreshing) && !isRefreshing) m_page.requestReload();
  });
}

bool NodeStatusController::isShown() const { return m_state.currentPageLabelProvider.read() == PageLabel::proxies; }

void NodeStatusController::update() {
  m_group = m_current.groupProvider.read();
  m_members = m_current.nodesProvider.read();
  m_nodeRows.setNames(m_members);

  QList<XboardNodeDisplayStatus> statuses;
  for (const QString &name : m_members) statuses.append(m_tools.backendNodes.statusOf(name));
  // While no statuses are available, the availability is undefined rather than 0 percent.
  m_availability = m_tools.backendNodes.isBackendNodeStatusAvailable.read() ? availabilityOf(statuses) : std::nullopt;

  QStringList tags;
  // Regions are counted over all nodes that the backend lists, not just the members of the group,
  // and a country tagged on several nodes counts once.
  for (const ServerNode &node : m_tools.backendNodes.backendNodesProvider.read()->nodes()) tags += node.tags;
  m_regionCount = int(distinctCountryCodes(tags).size());
  emit changed();
}

// At most two; those of a node that the operator doesn't list are its type.
QStringList NodeStatusController::tagsOf(const QString &name) const {
  if (const QStringList tags = m_tools.backendNodes.tagsOf(name); !tags.isEmpty()) return tags.mid(0, 2);
  const Proxy *node = findGroupMember(m_group, name);
  return !node || node->type.isEmpty() ? QStringList() : QStringList{node->type.toUpper()};
}

QCoro::Task<> NodeStatusController::load(Wanted wanted) {
  co_await m_loading.during(wanted, m_tools.backendNodes.loadNodesForSession({.stillWanted = wanted}));
}

QString nodeRateText(std::optional<double> rate) {
  if (!rate) return "--";
  // Two decimals guarantee a point, at which the loop stops: "1.50" becomes "1.5", and "10.00"
  // becomes "10." and then "10", keeping its own zero.
  QString text = QString::number(*rate, 'f', 2);
  while (text.endsWith(u'0')) text.chop(1);
  if (text.endsWith(u'.')) text.chop(1);
  return text + u'x';
}

std::optional<int> availabilityOf(const QList<XboardNodeDisplayStatus> &nodes) {
  // Also true for an empty list, as 0 equals 0, which keeps the division below from dividing by
  // zero.
  if (nodes.count(XboardNodeDisplayStatus::unknown) == nodes.size()) return {};
  // Unknown nodes count in the total: two online, one offline and one unknown give 50.
  return qRound(100.0 * double(nodes.count(XboardNodeDisplayStatus::online)) / double(nodes.size()));
}
