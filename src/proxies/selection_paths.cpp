#include "selection_paths.h"

#include "group_members.h"
#include "proxy_groups.h"

static QString firstMember(const Group &group, const QStringList &names) {
  for (const QString &name : names)
    if (findGroupMember(group, name)) return name;
  return {};
}

QString storedChoiceOf(const Group &group, const SelectedMap &selectedMap) {
  return firstMember(group, {selectedMap.value(group.name), group.now.value_or(QString())});
}

QString liveChoiceOf(const Group &group, const SelectedMap &selectedMap) {
  return firstMember(group, {group.now.value_or(QString()), selectedMap.value(group.name)});
}

namespace {

// One walk. It enters no group twice, so groups that lead in a circle end it.
class Walk {
 public:
  Walk(const QList<Group> &groups, const SelectedMap &selectedMap) : m_selectedMap(selectedMap) {
    for (const Group &group : groups) m_groups.insert(group.name, &group);
    m_isClear = m_groups.size() == groups.size();
  }

  // No two groups have the same name.
  bool isClear() const { return m_isClear; }
  const Group *group(const QString &name) const { return m_groups.value(name); }

  std::optional<QString> leafOf(const Group *group) {
    if (!group || !enter(*group)) return {};
    const Proxy *member = findGroupMember(*group, choiceOf(*group));
    if (!member) return {};
    if (isGroupEntry(*member)) return leafOf(this->group(member->name));
    return isConcreteNodeEntry(*member) ? std::optional(member->name) : std::nullopt;
  }

  // What is to be chosen, the innermost group first.
  using Path = QList<std::pair<QString, QString>>;
  std::optional<Path> pathTo(const QString &node, const Group *group) {
    if (!group || !enter(*group)) return {};
    if (isAutoTestGroupType(group->type)) return pathThrough(findGroupMember(*group, choiceOf(*group)), node);
    for (const Proxy *member : inOrderOfPreference(*group, node))
      if (auto path = pathThrough(member, node)) {
        path->append({group->name, member->name});
        return path;
      }
    return {};
  }

  bool leadsToNode(const Group *group) {
    if (!group || group->type == GroupType::Relay || m_entered.contains(group)) return false;
    m_entered.insert(group);
    const auto leads = [this](const Proxy &member) {
      if (isSpecialTarget(member) || isSubscriptionInfo(member.name)) return false;
      return !isGroupEntry(member) || leadsToNode(this->group(member.name));
    };
    // Who has chosen a group, and nothing in it, uses what it has by itself.
    const bool isWithin = m_entered.size() > 1 && group->type == GroupType::Selector;
    const QString chosen = isWithin ? storedChoiceOf(*group, m_selectedMap) : m_selectedMap.value(group->name);
    if (group->type != GroupType::Selector && (chosen.isEmpty() || !isAutoTestGroupType(group->type)))
      return std::any_of(group->all.begin(), group->all.end(), leads);
    const auto isChosen = [&](const Proxy &member) { return member.name == chosen; };
    return std::count_if(group->all.begin(), group->all.end(), isChosen) == 1 &&
           leads(*findGroupMember(*group, chosen));
  }

 private:
  bool enter(const Group &group) {
    if (group.type == GroupType::LoadBalance || group.type == GroupType::Relay || m_entered.contains(&group))
      return false;
    m_entered.insert(&group);
    return true;
  }

  QString choiceOf(const Group &group) const {
    return isAutoTestGroupType(group.type) ? group.now.value_or(QString()) : storedChoiceOf(group, m_selectedMap);
  }

  std::optional<Path> pathThrough(const Proxy *member, const QString &node) {
    if (!member) return {};
    if (isGroupEntry(*member)) return pathTo(node, group(member->name));
    return member->name == node && isConcreteNodeEntry(*member) ? std::optional(Path()) : std::nullopt;
  }

  // The present choice may lead there already. Else the node itself spares the choices of other groups.
  QList<const Proxy *> inOrderOfPreference(const Group &group, const QString &node) const {
    const QString chosen = choiceOf(group);
    const bool leadsThere = Walk(*this).leafOf(this->group(chosen)) == node;
    QList<const Proxy *> members;
    for (const QString &name : leadsThere ? QStringList{chosen} : QStringList{node, chosen})
      if (const Proxy *member = findGroupMember(group, name)) members.append(member);
    for (const Proxy &member : group.all) members.append(&member);
    return members;
  }

  const SelectedMap &m_selectedMap;
  QHash<QString, const Group *> m_groups;
  bool m_isClear;
  QSet<const Group *> m_entered;
};

}  // namespace

std::optional<QString> resolveGroupLeaf(const QList<Group> &groups, const QString &groupName,
                                        const SelectedMap &selectedMap) {
  Walk walk(groups, selectedMap);
  return walk.isClear() ? walk.leafOf(walk.group(groupName)) : std::nullopt;
}

std::optional<SelectionInheritance> inheritSelection(const QList<Group> &groups, const SelectedMap &selectedMap,
                                                     const QString &source, const QString &target) {
  const auto node =
      findGroupByName(groups, source) ? resolveGroupLeaf(groups, source, selectedMap) : std::optional(source);
  Walk walk(groups, selectedMap);
  if (!node || !walk.isClear()) return {};
  const auto path = walk.pathTo(*node, walk.group(target));
  if (!path) return {};
  SelectionInheritance inherited{.nodeName = *node};
  for (auto step = path->crbegin(); step != path->crend(); ++step)
    inherited.selections.insert(step->first, step->second);
  return inherited;
}

bool isSelectableSelectorGroup(const Group &group) {
  return group.type == GroupType::Selector && group.hidden == false && group.name != "GLOBAL";
}

// The saved one, else the first, of those that suit.
static const Group *pickSelectable(const QList<Group> &groups, const QString &savedGroup, auto suits) {
  const Group *first = nullptr;
  for (const Group &group : groups) {
    if (!isSelectableSelectorGroup(group) || !suits(group)) continue;
    if (group.name == savedGroup) return &group;
    if (!first) first = &group;
  }
  return first;
}

const Group *chooseRuleModeGroup(const QList<Group> &groups, const QString &connectionGroup,
                                 const QString &savedGroup) {
  const Group *ofConnection = findGroupByName(groups, connectionGroup);
  if (ofConnection && connectionGroup != "GLOBAL") return ofConnection;
  return pickSelectable(groups, savedGroup, [](const Group &) { return true; });
}

QString exitWithNode(const QString &exit, const QList<Group> &groups, const QString &savedGroup,
                     const SelectedMap &selectedMap) {
  if (!isNodeless(exit)) return exit;
  const Group *found = pickSelectable(groups, savedGroup, [&](const Group &group) {
    return !isNodeless(resolveLeafProxy(group.name, groups, selectedMap).proxyName);
  });
  return found ? found->name : QString();
}

bool isSavedRoutingUsable(const SavedRouting &routing, const QList<Group> &groups, const QString &connectionGroup) {
  if (routing.mode == Mode::direct) return true;
  Walk walk(groups, routing.selectedMap);
  if (!walk.isClear()) return false;
  if (routing.mode == Mode::rule)
    return walk.leadsToNode(chooseRuleModeGroup(groups, connectionGroup, routing.groupName));
  const Group *global = walk.group("GLOBAL");
  return global && global->type == GroupType::Selector && walk.leadsToNode(global);
}
