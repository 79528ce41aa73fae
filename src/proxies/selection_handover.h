#pragma once

#include "selection_paths.h"

// How a switch of the mode writes the choices of nodes into the profile.

// The profile with these choices, and with the target as its current group if there is one.
Profile withInheritedSelections(const Profile &profile, const QList<Group> &groups, const SelectedMap &selections,
                                const std::optional<QString> &target);
