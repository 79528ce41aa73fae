#include "selection_handover.h"

// The group that pages show as the current one: the preferred if it is there, else the present, else the first.
static std::optional<QString> pickShownGroup(const std::optional<QString> &current, const QList<Group> &groups,
                                             const QString &preferred) {
  QStringList shown;
  for (const Group &group : groups)
    if (group.hidden != true && group.name != "GLOBAL") shown.append(group.name);
  if (shown.contains(preferred)) return preferred;
  if (current && shown.contains(*current)) return current;
  return shown.isEmpty() ? std::nullopt : std::optional(shown[0]);
}

Profile withInheritedSelections(const Profile &profile, const QList<Group> &groups, const SelectedMap &selections,
                                const std::optional<QString> &target) {
  Profile changed = profile;
  if (target)
    changed.currentGroupName = target == "GLOBAL" ? target : pickShownGroup(profile.currentGroupName, groups, *target);
  for (const auto &[group, member] : selections) changed.selectedMap.insert(group, member);
  return changed;
}
