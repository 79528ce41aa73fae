#include "diagnostic_selection.h"

#include "group_members.h"
#include "proxy_groups.h"

namespace {

constexpr int longestWay = 128;

const Group *groupInUse(const QString &current, const QList<Group> &groups, Mode mode) {
  if (mode == Mode::global) return findGroupByName(groups, "GLOBAL");
  const Group *first = nullptr;
  for (const Group &group : groups) {
    if (group.hidden != false || group.name == "GLOBAL") continue;
    if (group.name == current) return &group;
    if (!first) first = &group;
  }
  return first;
}

// Groups that spread their traffic or chain nodes lead to no single one, and neither do groups in a circle.
QString nodeBehind(const Group *group, const QList<Group> &groups, const SelectedMap &selectedMap) {
  for (int step = 0; group && step < longestWay; ++step) {
    if (group->type == GroupType::LoadBalance || group->type == GroupType::Relay) return {};
    const QString choice =
        isAutoTestGroupType(group->type) ? liveChoiceOf(*group, selectedMap) : storedChoiceOf(*group, selectedMap);
    const Proxy *member = findGroupMember(*group, choice);
    if (!member) return {};
    group = findGroupByName(groups, choice);
    if (!group) return isGroupEntry(*member) ? QString() : choice;
  }
  return {};
}

}  // namespace

DiagnosticSelection DiagnosticSelection::compute(const QString &currentGroup, const QList<Group> &groups, Mode mode,
                                                 const SelectedMap &selectedMap) {
  if (mode == Mode::direct) return {.mode = mode, .node = "DIRECT"};
  const Group *group = groupInUse(currentGroup, groups, mode);
  return {mode, group ? group->name : QString(), nodeBehind(group, groups, selectedMap)};
}
