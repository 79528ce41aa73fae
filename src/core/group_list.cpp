#include "group_list.h"

#include "proxy_groups.h"
#include "records/settings.h"

// The core's words; a plain node has another one.
static bool isGroup(const Json &entry) {
  static const QStringList types{"Selector", "URLTest", "Fallback", "LoadBalance", "Relay"};
  return types.contains(jsonToText(entry.at("type")));
}

static Group readGroup(Json entry, const OrderedMap<QString, AnyJson> &entries) {
  Json members = Json::array();
  for (const Json &name : entry.value("all", Json::array())) {
    const AnyJson *member = entries.find(jsonToText(name));
    if (!member) continue;
    const Json &known = member->value;
    members.push_back({{"name", known.at("name")}, {"type", known.at("type")}, {"now", known.value("now", Json())}});
  }
  entry["all"] = std::move(members);
  return fromJson<Group>(entry);
}

QList<Group> buildProxyGroupsFromCoreReply(const CoreProxiesResponse &reply, const GroupOrder &order) {
  QList<Group> groups;
  for (const QString &name : reply.all) {
    const AnyJson *entry = reply.proxies.find(name);
    if (entry && isGroup(entry->value)) groups.append(readGroup(entry->value, reply.proxies));
  }
  sortGroupMembers(groups, order);
  return groups;
}

namespace {

// Compares as: measured, untested, failed; and the faster first.
struct NodeDelaySortKey {
  int kind;
  int delay;
  bool leadsNowhere;
  auto operator<=>(const NodeDelaySortKey &) const = default;
};

NodeDelaySortKey sortKeyOf(const Proxy &member, const Group &group, const QList<Group> &groups,
                           const GroupOrder &order) {
  const SelectedProxyState leaf = resolveLeafProxy(member.name, groups, order.selectedMap);
  const QString url =
      firstNonBlankText({leaf.testUrl.value_or(QString()), group.testUrl.value_or(QString()), order.testUrl});
  const int delay = order.delays.value(url).value(leaf.proxyName, 0);
  return {delay > 0 ? 0 : delay == 0 ? 1 : 2, delay, !leaf.group};
}

QList<Proxy> sortedByDelay(const Group &group, const QList<Group> &groups, const GroupOrder &order) {
  std::vector<std::pair<NodeDelaySortKey, qsizetype>> places;
  for (qsizetype i = 0; i < group.all.size(); ++i) places.push_back({sortKeyOf(group.all[i], group, groups, order), i});
  std::sort(places.begin(), places.end());
  QList<Proxy> sorted;
  for (const auto &[key, place] : places) sorted.append(group.all[place]);
  return sorted;
}

}  // namespace

void sortGroupMembers(QList<Group> &groups, const GroupOrder &order) {
  if (order.sortType == ProxiesSortType::none) return;
  const QList<Group> before = groups;
  for (Group &group : groups) {
    if (order.sortType == ProxiesSortType::delay)
      group.all = sortedByDelay(group, before, order);
    else
      std::sort(group.all.begin(), group.all.end(), [](const Proxy &a, const Proxy &b) { return a.name < b.name; });
  }
}
