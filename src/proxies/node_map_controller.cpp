#include "node_map_controller.h"

#include "app_state.h"
#include "backend_nodes.h"
#include "node_regions.h"
#include "proxy_controller.h"

NodeMapController::NodeMapController(const AppState &state, const BackendNodes &backendNodes,
                                     const CurrentGroup &current, PageLabel page, Members members)
    : m_state(state),
      m_backendNodes(backendNodes),
      m_current(current),
      m_members(members),
      m_update([&state, page] { return state.currentPageLabelProvider.read() == page; }, [this] { update(); }) {
  m_update.follow({&state.currentPageLabelProvider, &current.groupProvider, &current.nodesProvider,
                   &current.usedProvider, &state.networkDetectionProvider, &backendNodes.isBackendNodeStatusAvailable,
                   &backendNodes.backendNodesProvider});
  connect(&state.delayDataSourceProvider, &AnyProvider::changed, this, [this] {
    if (!m_opened.isEmpty()) emit openedChanged();
  });
  connect(this, &NodeMapController::changed, this, &NodeMapController::openedChanged);
  connect(&current.controller, &ProxyController::networkChanged, this, &NodeMapController::openedChanged);
  update();
}

void NodeMapController::update() {
  m_nodes = placeNodes(currentNodes());
  m_currentNode = m_current.usedProvider.read().proxyName;
  m_currentCountry = regionOfNode(m_currentNode, m_backendNodes.tagsOf(m_currentNode));
  const QVariantList before = std::exchange(m_countries, countriesOf(m_nodes));
  if (!find(m_opened)) m_opened.clear();
  emit changed();
  if (m_countries != before) emit countriesChanged();
}

QList<NodeMapEntry> NodeMapController::currentNodes() const {
  QStringList names = m_current.nodesProvider.read();
  if (m_members == Members::all) {
    names.clear();
    for (const Proxy &member : m_current.membersProvider.read()) names.append(member.name);
  }
  QList<NodeMapEntry> nodes;
  for (const QString &name : names)
    nodes.append({.name = name,
                  .country = regionOfNode(name, m_backendNodes.tagsOf(name)),
                  .status = m_backendNodes.statusOf(m_current.controller.leafOf(name).proxyName)});
  return nodes;
}

// The current node may stand in a country in which the group has no other.
QVariantList NodeMapController::countriesOf(const QList<NodeMapEntry> &nodes) const {
  OrderedMap<QString, QPointF> places;
  if (const auto centre = countryCentre(m_currentCountry)) places.insert(m_currentCountry, placeOnMap(*centre));
  for (const NodeMapEntry &node : nodes) {
    const QPointF *place = places.find(node.country);
    if (!place) places.insert(node.country, node.place);  // the first stands in the centre
    if (place && node.place.y() > place->y()) places.insert(node.country, {place->x(), node.place.y()});
  }
  QVariantList countries;
  for (const auto &[code, place] : places)
    countries.append(QVariantMap{{"code", code}, {"name", countryName(code)}, {"place", place}});
  return countries;
}

int NodeMapController::nodeCount() const {
  const qsizetype known = m_backendNodes.backendNodesProvider.read()->nodes().size();
  return int(m_members == Members::all && known > 0 ? known : m_current.nodesProvider.read().size());
}

QVariant NodeMapController::currentPlace() const {
  const std::optional<GeoPoint> centre = countryCentre(m_currentCountry);
  return centre ? QVariant(placeOnMap(*centre)) : QVariant();
}

QPointF NodeMapController::user() const {
  const std::optional<IpInfo> &location = m_state.networkDetectionProvider.read().originIpInfo;
  const std::optional<GeoPoint> point = location ? countryCoordinates(*location) : std::nullopt;
  return placeOnMap(point.value_or(defaultUserPoint));
}

const NodeMapEntry *NodeMapController::find(const QString &node) const {
  const auto found =
      std::find_if(m_nodes.begin(), m_nodes.end(), [&](const auto &entry) { return entry.name == node; });
  return found == m_nodes.end() ? nullptr : &*found;
}

QVariantMap NodeMapController::describe(const QString &node) const {
  const NodeMapEntry *entry = find(node);
  if (!entry) return {};
  const QString testUrl = m_current.groupProvider.read().testUrl.value_or(QString());
  return {{"name", node},
          {"place", entry->place},
          {"online", onlineForView(entry->status)},
          {"delay", m_current.controller.latencyOf(node, testUrl)}};
}

void NodeMapController::open(const QString &node) {
  m_opened = node == m_opened ? QString() : node;
  emit openedChanged();
}
