#pragma once

#include "records/groups.h"

struct AppState;

// The groups that pages show, each with the member that the core uses.
QList<Group> shownGroups(const AppState &state);

// The group of this name, else the first. Null if there is none.
const Group *pickCurrentGroup(const QList<Group> &groups, const QString &name);
