#pragma once

#include "records/groups.h"

struct AppState;
struct Profile;

// The groups that pages show, each with the member that the core uses.
QList<Group> shownGroups(const AppState &state);

// The one of the shown groups that the profile has as its current one, else the first that leads to nodes. In place of
// one that has only other groups it is the one with nodes that this one uses, of all that are given. Null without any.
const Group *pickCurrentGroup(const QList<Group> &shown, const Profile &profile, const QList<Group> &all);
