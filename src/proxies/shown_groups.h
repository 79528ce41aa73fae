#pragma once

#include "records/groups.h"

struct AppState;

// The groups that pages show, each with the member that the core uses.
QList<Group> shownGroups(const AppState &state);

// The group of this name, else the first. Null if there is none.
const Group *pickCurrentGroup(const QList<Group> &groups, const QString &name);

// What the group uses, as pages call it.
QString currentNodeDisplayName(const Group &group, const OrderedMap<QString, QString> &selectedMap);

// The node that a member of a group leads to in the end: itself, unless it is a group too.
QString leafOf(const AppState &state, const QString &name);
