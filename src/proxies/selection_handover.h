#pragma once

#include "selection_paths.h"

// How a switch of the mode writes the choices of nodes into the profile, and takes them back if it fails.

// The group that pages show as the current one: the preferred if it is there, else the present, else the first.
std::optional<QString> pickShownGroup(const std::optional<QString> &current, const QList<Group> &groups,
                                      const QString &preferred);

// The profile with these choices, and with the target as its current group. None if nothing changes.
std::optional<Profile> withInheritedSelections(const Profile &profile, const QList<Group> &groups,
                                               const SelectedMap &selections, const std::optional<QString> &target);

// Takes back what a switch wrote, from `prior` to `written`, and nobody has changed since. None if there is nothing.
std::optional<Profile> revertSwitchSelections(const Profile &written, const Profile &current, const Profile &prior,
                                              const QSet<QString> &exemptGroups);
