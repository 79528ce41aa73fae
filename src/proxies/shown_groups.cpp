#include "shown_groups.h"

#include "app_state.h"
#include "group_members.h"
#include "proxy_groups.h"

QList<Group> shownGroups(const AppState &state) {
  const QList<Group> &known = state.groupsProvider.read();
  QList<Group> groups = state.currentGroupsStateProvider.read();
  for (Group &group : groups)
    if (const Group *whole = findGroupByName(known, group.name)) group.now = whole->now;
  return groups;
}

const Group *pickCurrentGroup(const QList<Group> &shown, const Profile &profile, const QList<Group> &all) {
  const auto hasNodes = [&](const Group *group) { return hasSelectableMember(*group, all); };
  const auto nodesBehind = [&](const Group &group) -> const Group * {
    if (hasNodes(&group)) return &group;
    const auto way = groupsOnWay(group.name, all, profile.selectedMap);
    const auto found = std::ranges::find_if(way, hasNodes);
    return found == way.end() ? nullptr : *found;
  };
  if (const Group *named = findGroupByName(shown, profile.currentGroupName.value_or(QString()))) {
    const Group *found = nodesBehind(*named);
    return found ? found : named;
  }
  for (const Group &group : shown)
    if (const Group *found = nodesBehind(group)) return found;
  return shown.isEmpty() ? nullptr : &shown.first();
}
