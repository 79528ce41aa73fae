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

bool leadsThrough(const QString &name, const QString &other, const QList<Group> &groups,
                  const OrderedMap<QString, QString> &selectedMap) {
  QStringList passed;
  QString next = name;
  while (next != other && !passed.contains(next)) {
    const Group *group = findGroupByName(groups, next);
    if (!group) return false;
    passed.append(next);
    next = effectiveGroupMember(*group, selectedMap.value(next));
  }
  return next == other;
}

QString firstNonBlankText(const QStringList &texts) {
  for (const QString &text : texts)
    if (const QString trimmed = text.trimmed(); !trimmed.isEmpty()) return trimmed;
  return {};
}
