#pragma once

#include "json.h"
#include "records/core_settings.h"

struct ChainProxyConfig;

// What decides how a proxy of the user's own is reached.
struct ChainRoute {
  Mode mode = Mode::rule;
  QStringList subscriptionHosts;  // these are reached without it, like the hosts of providers
  QString globalSelection;        // the member that the user chose in the group GLOBAL
};

// Lets the traffic leave through a proxy of the user's own, which is reached through the nodes and groups that the
// rules name. For each of these it gets an entry, and the rules point there.
void applyChainProxy(Json &document, QStringList &rules, const ChainProxyConfig &proxy, const ChainRoute &route);
