#include "group_members.h"

#include "node_words.h"
#include "proxy_groups.h"

const Proxy *findGroupMember(const Group &group, const QString &name) {
  const auto found =
      std::find_if(group.all.begin(), group.all.end(), [&](const Proxy &member) { return member.name == name; });
  return found == group.all.end() ? nullptr : &*found;
}

QString normaliseProxyToken(const QString &text) {
  QString token = text.toLower();
  token.removeIf([](QChar character) { return character.isSpace() || character == u'_' || character == u'-'; });
  return token;
}

bool isGroupEntry(const Proxy &member) {
  static const QSet<QString> groups{"select", "selector", "urltest", "fallback", "loadbalance", "relay"};
  return groups.contains(normaliseProxyToken(member.type));
}

bool isSpecialTarget(const Proxy &member) {
  static const QSet<QString> words{"",         "global",  "direct",     "reject", "rejectdrop", "pass",
                                   "passrule", "rematch", "compatible", "dns",    "unknown"};
  return isChainProxyGroupName(member.name) || words.contains(normaliseProxyToken(member.name)) ||
         words.contains(normaliseProxyToken(member.type));
}

bool isConcreteNodeEntry(const Proxy &member) { return !isSpecialTarget(member) && !isGroupEntry(member); }

bool isNodeless(const QString &target) {
  return !target.isEmpty() && !isChainProxyGroupName(target) && isSpecialTarget({.name = target, .type = "node"});
}

bool isSubscriptionInfo(const QString &name) {
  static const auto words = fromJson<QStringList>(nodeWords("remarks"));
  const QString text = name.toLower();
  return std::any_of(words.begin(), words.end(), [&](const QString &word) { return text.contains(word); });
}

static bool isShownAsNode(const Proxy &member) {
  return isConcreteNodeEntry(member) && !isSubscriptionInfo(member.name);
}

bool hasSelectableMember(const Group &group, const QList<Group> &groups) {
  return std::ranges::any_of(
      group.all, [&](const Proxy &member) { return isShownAsNode(member) && !findGroupByName(groups, member.name); });
}

QList<Proxy> selectableGroupMembers(const QList<Proxy> &members, const QList<Group> &groups) {
  QSet<QString> groupNames;
  for (const Group &group : groups) groupNames.insert(group.name);
  QList<Proxy> nodes;
  for (const Proxy &member : members)
    if (!groupNames.contains(member.name) && isShownAsNode(member)) nodes.append(member);
  return nodes;
}
