#include "diagnostic_selection.h"

#include "group_members.h"
#include "proxy_groups.h"

namespace {

constexpr int longestWay = 128;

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

DiagnosticSelection DiagnosticSelection::compute(const QString &carrier, const QList<Group> &groups, Mode mode,
                                                 const SelectedMap &selectedMap) {
  if (mode == Mode::direct) return {.mode = mode, .node = "DIRECT"};
  const Group *group = findGroupByName(groups, carrier);
  return group ? DiagnosticSelection{mode, carrier, nodeBehind(group, groups, selectedMap)}
               : DiagnosticSelection{.mode = mode, .node = carrier};
}
