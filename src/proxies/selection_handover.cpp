#include "selection_handover.h"

static std::optional<Profile> ifChanged(const Profile &changed, const Profile &before) {
  return changed == before ? std::nullopt : std::optional(changed);
}

std::optional<QString> pickShownGroup(const std::optional<QString> &current, const QList<Group> &groups,
                                      const QString &preferred) {
  QStringList shown;
  for (const Group &group : groups)
    if (group.hidden != true && group.name != "GLOBAL") shown.append(group.name);
  if (shown.contains(preferred)) return preferred;
  if (current && shown.contains(*current)) return current;
  return shown.isEmpty() ? std::nullopt : std::optional(shown[0]);
}

std::optional<Profile> withInheritedSelections(const Profile &profile, const QList<Group> &groups,
                                               const SelectedMap &selections, const std::optional<QString> &target) {
  Profile changed = profile;
  if (target)
    changed.currentGroupName = target == "GLOBAL" ? target : pickShownGroup(profile.currentGroupName, groups, *target);
  for (const auto &[group, member] : selections) changed.selectedMap.insert(group, member);
  return ifChanged(changed, profile);
}

static auto identityOf(const Profile &profile) { return std::tuple(profile.id, profile.url, profile.lastUpdateDate); }

static std::optional<QString> choiceIn(const Profile &profile, const QString &group) {
  const QString *member = profile.selectedMap.find(group);
  return member ? std::optional(*member) : std::nullopt;
}

std::optional<Profile> revertSwitchSelections(const Profile &written, const Profile &current, const Profile &prior,
                                              const QSet<QString> &exemptGroups) {
  if (identityOf(current) != identityOf(prior)) return {};
  Profile reverted = current;
  for (const SelectedMap *selections : {&prior.selectedMap, &written.selectedMap})
    for (const auto &[group, member] : *selections) {
      const auto before = choiceIn(prior, group), ours = choiceIn(written, group);
      if (exemptGroups.contains(group) || before == ours || choiceIn(current, group) != ours) continue;
      if (before)
        reverted.selectedMap.insert(group, *before);
      else
        reverted.selectedMap.remove(group);
    }
  if (written.currentGroupName != prior.currentGroupName && current.currentGroupName == written.currentGroupName)
    reverted.currentGroupName = prior.currentGroupName;
  return ifChanged(reverted, current);
}
