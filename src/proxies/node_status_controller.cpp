#include "node_status_controller.h"

#include "app_state.h"
#include "backend_nodes.h"
#include "foreground_action_queue.h"
#include "group_members.h"
#include "node_map_controller.h"
#include "node_regions.h"

NodeStatusController::NodeStatusController(const Tools &tools, const CurrentGroup &current, NodeMapController &map,
                                           const ForegroundActionQueue &foreground)
    : NodeListController(tools, {{"tags", [this](const QString &name) { return tagsOf(name); }},
                                 {"rate",
                                  [this](const QString &name) {
                                    const auto list = m_tools.backendNodes.backendNodesProvider.read();
                                    const ServerNode *node = list->findServerNodeForProxy(name);
                                    return nodeRateText(node ? std::optional(node->rate) : std::nullopt);
                                  }}}),
      m_current(current),
      m_map(map),
      m_foreground(foreground) {
  m_update.follow({&m_state.currentPageLabelProvider, &current.nodesProvider});
  m_state.currentPageLabelProvider.listen(this, [this](auto, auto) { loadWhenDue(); });
  m_state.sessionProvider.listen(this, [this](const auto &, const auto &) { m_due = true; });
  connect(&foreground, &ForegroundActionQueue::changed, this, &NodeStatusController::loadWhenDue);
  connect(this, &NodeListController::changed, this, &NodeStatusController::loadWhenDue);
}

bool NodeStatusController::isShown() const { return m_state.currentPageLabelProvider.read() == PageLabel::proxies; }

void NodeStatusController::update() {
  m_group = m_current.groupProvider.read();
  m_members = m_current.nodesProvider.read();
  m_nodeRows.setNames(m_members);

  QList<XboardNodeDisplayStatus> statuses;
  for (const QString &name : m_members) statuses.append(m_tools.backendNodes.statusOf(name));
  m_availability = m_tools.backendNodes.isBackendNodeStatusAvailable.read() ? availabilityOf(statuses) : std::nullopt;

  QStringList tags;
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

void NodeStatusController::loadWhenDue() {
  if (NodeListController::refreshing()) m_due = true;  // a failed one mustn't leave former statuses
  const bool mayLoad = isShown() && m_foreground.isOpen() && m_state.sessionProvider.read();
  if (mayLoad && m_due && !refreshing()) detach(load());
  if (mayLoad) return;
  m_due = true;
  m_loads.begin();
  if (std::exchange(m_loading, false)) emit changed();
}

QCoro::Task<> NodeStatusController::load() {
  const Wanted wanted = m_loads.begin();
  m_due = false;
  m_loading = true;
  emit changed();
  co_await whileWanted(wanted, m_tools.backendNodes.loadNodesForSession({.stillWanted = wanted}));
  m_loading = false;
  emit changed();
}

QString nodeRateText(std::optional<double> rate) {
  if (!rate) return "--";
  QString text = QString::number(*rate, 'f', 2);
  while (text.endsWith(u'0')) text.chop(1);
  if (text.endsWith(u'.')) text.chop(1);
  return text + u'x';
}

std::optional<int> availabilityOf(const QList<XboardNodeDisplayStatus> &nodes) {
  if (nodes.isEmpty()) return 0;
  if (nodes.count(XboardNodeDisplayStatus::unknown) == nodes.size()) return {};
  return qRound(100.0 * double(nodes.count(XboardNodeDisplayStatus::online)) / double(nodes.size()));
}
