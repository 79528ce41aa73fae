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

const Group *pickCurrentGroup(const QList<Group> &groups, const Profile &profile) {
  const Group *named = findGroupByName(groups, profile.currentGroupName.value_or(QString()));
  const Group *current = named || groups.isEmpty() ? named : &groups.first();
  if (!current) return nullptr;
  const auto way = groupsOnWay(current->name, groups, profile.selectedMap);
  const auto hasNodes = [&](const Group *group) { return !selectableGroupMembers(group->all, groups).isEmpty(); };
  const auto found = std::ranges::find_if(way, hasNodes);
  return found == way.end() ? current : *found;
}
