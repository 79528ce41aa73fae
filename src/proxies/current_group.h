#pragma once

#include "provider.h"
#include "records/groups.h"

struct AppState;
class ProxyController;
class SetupActionController;

// The group that pages show before the user has looked at others, and its nodes; and the node that is really in use,
// which may be one of another group.
struct CurrentGroup {
  CurrentGroup(const AppState &state, const SetupActionController &connection, const ProxyController &controller);

  const ProxyController &controller;

  Computed<Group> groupProvider;           // without a name if there is none
  Computed<QList<Proxy>> membersProvider;  // so that a choice builds no list of nodes anew
  Computed<QStringList> nodesProvider;

  Computed<QString> exitProvider;  // where the core lets traffic out that fits no rule, as it was last told
  // What carries the traffic that fits no rule: mostly a group. Before the core has a document it is the group above.
  Computed<QString> carrierProvider;
  // The node at the end of its way, through automatic groups too. None in direct mode.
  Computed<SelectedProxyState> usedProvider;
  // Until somebody chooses, the core uses a group's first entry, which may be a remark of the seller.
  bool leadsToNode() const;
};
