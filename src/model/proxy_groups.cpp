#include "proxy_groups.h"

bool isChainProxyGroupName(const QString &name) {
  return name.startsWith(chainProxyName) &&
         (name.size() == chainProxyName.size() || name[chainProxyName.size()] == u' ');
}

bool isAutoTestGroupType(GroupType type) { return type == GroupType::URLTest || type == GroupType::Fallback; }

const Group *findGroupByName(const QList<Group> &groups, const QString &name) {
  const auto found = std::find_if(groups.begin(), groups.end(), [&](const Group &group) { return group.name == name; });
  return found == groups.end() ? nullptr : &*found;
}

QString effectiveGroupMember(const Group &group, const QString &selection) {
  const QString now = group.now.value_or(QString());
  if (isAutoTestGroupType(group.type)) return now.isEmpty() ? selection : now;
  const auto isChosen = [&](const Proxy &member) { return member.name == selection; };
  return std::any_of(group.all.begin(), group.all.end(), isChosen) ? selection : now;
}

SelectedProxyState resolveLeafProxy(const QString &name, const QList<Group> &groups,
                                    const OrderedMap<QString, QString> &selectedMap) {
  if (name.isEmpty()) return {};
  SelectedProxyState state{.proxyName = name, .group = true};
  QList<const Group *> passed;
  while (const Group *group = findGroupByName(groups, state.proxyName)) {
    if (passed.contains(group)) return {};  // they lead in a circle
    passed.append(group);
    const QString next = effectiveGroupMember(*group, selectedMap.value(group->name));
    if (next.isEmpty()) break;
    state.proxyName = next;
    state.testUrl = group->testUrl;
  }
  return state;
}

QList<const Group *> groupsOnWay(const QString &name, const QList<Group> &groups,
                                 const OrderedMap<QString, QString> &selectedMap) {
  QList<const Group *> way;
  const Group *group = findGroupByName(groups, name);
  while (group && !way.contains(group)) {
    way.append(group);
    group = findGroupByName(groups, effectiveGroupMember(*group, selectedMap.value(group->name)));
  }
  return way;
}

QString firstNonBlankText(const QStringList &texts) {
  for (const QString &text : texts)
    if (const QString trimmed = text.trimmed(); !trimmed.isEmpty()) return trimmed;
  return {};
}
