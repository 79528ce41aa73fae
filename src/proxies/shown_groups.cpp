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
  QList<const Group *> passed;
  for (const Group *group = current; group && !passed.contains(group);
       group = findGroupByName(groups, effectiveGroupMember(*group, profile.selectedMap.value(group->name)))) {
    if (!selectableGroupMembers(group->all, groups).isEmpty()) return group;
    passed.append(group);
  }
  return current;
}
