#pragma once

#include "provider.h"
#include "records/groups.h"

struct AppState;

// The group that pages show before the user has looked at others, and its nodes.
struct CurrentGroup {
  explicit CurrentGroup(const AppState &state);

  Computed<Group> groupProvider;           // without a name if there is none
  Computed<QList<Proxy>> membersProvider;  // so that a choice builds no list of nodes anew
  Computed<QStringList> nodesProvider;
};
