#pragma once

#include "json.h"
#include "records/rules.h"
#include "records/settings.h"

// The host of a web address as the core's rules know it; empty for every other address.
QString webHost(const QString &address);

// A latency test can't use an address that isn't a web address, and gets the fallback instead.
QString normalizeTestUrl(const QString &url, const QString &fallback);
ProxyGroup normalizeProxyGroupUrl(ProxyGroup group, const QString &fallback);
// The same for all groups and proxy providers that name an address.
void normalizeHealthCheckUrls(Json &document, const QString &fallback);

// What decides how a proxy of the user's own is reached.
struct ChainRoute {
  Mode mode = Mode::rule;
  QStringList subscriptionHosts;  // these are reached without it, like the hosts of providers
  QString globalSelection;        // the member that the user chose in the group GLOBAL
};

// Lets the traffic leave through a proxy of the user's own, which is reached through the nodes and groups that the
// rules name. For each of these it gets an entry, and the rules point there.
void applyChainProxy(Json &document, QStringList &rules, const ChainProxyConfig &proxy, const ChainRoute &route);
