#include "hong_kong_candidates.h"

#include "group_members.h"
#include "proxy_groups.h"

namespace {

// Looks through a group from its last member to its first, and through the groups within it. One that was seen before
// has only known nodes; it is looked at again if it turns out to be in use.
class Search {
 public:
  Search(const QHash<QString, const Group *> &groups, const SelectedMap &selectedMap, const Group &root)
      : m_groups(groups), m_selectedMap(selectedMap), m_root(root) {
    enter(root, {}, true);
  }

  QList<HongKongCandidate> candidates() const {
    QList<HongKongCandidate> candidates;
    QSet<QString> names;
    for (const HongKongCandidate &candidate : m_inUse + m_others)
      if (const auto before = names.size(); names.insert(candidate.nodeName), names.size() > before)
        candidates.append(candidate);
    return candidates;
  }

 private:
  void enter(const Group &group, const SelectedMap &way, bool isInUse) {
    if (group.type != GroupType::Selector || m_seen[isInUse].contains(&group)) return;
    m_seen[false].insert(&group);
    if (isInUse) m_seen[true].insert(&group);
    const QString used = effectiveGroupMember(group, m_selectedMap.value(group.name));
    for (auto member = group.all.crbegin(); member != group.all.crend(); ++member) {
      SelectedMap further = way;
      further.insert(group.name, member->name);
      take(*member, further, isInUse && member->name == used);
    }
  }

  void take(const Proxy &member, const SelectedMap &way, bool isInUse) {
    if (const Group *group = m_groups.value(member.name)) return enter(*group, way, isInUse);
    if (member.name.contains("香港") && isConcreteNodeEntry(member))
      (isInUse ? m_inUse : m_others).append({member.name, m_root.name, way});
  }

  const QHash<QString, const Group *> &m_groups;
  const SelectedMap &m_selectedMap;
  const Group &m_root;
  QSet<const Group *> m_seen[2];  // at all, and on the way that is in use
  QList<HongKongCandidate> m_inUse;
  QList<HongKongCandidate> m_others;
};

}  // namespace

QList<HongKongCandidate> findHongKongCandidates(const QString &preferredGroup, const QList<Group> &groups, Mode mode,
                                                const SelectedMap &selectedMap) {
  QList<const Group *> roots;  // where to look, in this order
  QHash<QString, const Group *> byName;
  for (const Group &group : groups) {
    byName.insert(group.name, &group);
    if (mode == Mode::global && group.name == "GLOBAL") roots = {&group};
    if (mode == Mode::rule && isSelectableSelectorGroup(group))
      roots.insert(group.name == preferredGroup ? 0 : roots.size(), &group);
  }
  for (const Group *root : roots)
    if (const auto candidates = Search(byName, selectedMap, *root).candidates(); !candidates.isEmpty())
      return candidates;
  return {};
}
