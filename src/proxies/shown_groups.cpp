#include "shown_groups.h"

#include "app_state.h"
#include "proxy_groups.h"

QList<Group> shownGroups(const AppState &state) {
  const QList<Group> &known = state.groupsProvider.read();
  QList<Group> groups = state.currentGroupsStateProvider.read();
  for (Group &group : groups)
    if (const Group *whole = findGroupByName(known, group.name)) group.now = whole->now;
  return groups;
}

const Group *pickCurrentGroup(const QList<Group> &groups, const QString &name) {
  const Group *named = findGroupByName(groups, name);
  return named || groups.isEmpty() ? named : &groups.first();
}
