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
  const Group *named = findGroupByName(shown, profile.currentGroupName.value_or(QString()));
  const Group *current = named || shown.isEmpty() ? named : &shown.first();
  if (!current) return nullptr;
  const auto way = groupsOnWay(current->name, all, profile.selectedMap);
  const auto hasNodes = [&](const Group *group) { return !selectableGroupMembers(group->all, all).isEmpty(); };
  const auto found = std::ranges::find_if(way, hasNodes);
  return found == way.end() || (*found)->name == current->name ? current : *found;
}
