#pragma once

#include "json.h"
#include "records/rules.h"

// The host of a web address as the core's rules know it; empty for every other address.
QString webHost(const QString &address);

// A latency test can't use an address that isn't a web address, and gets the fallback instead.
QString normalizeTestUrl(const QString &url, const QString &fallback);
ProxyGroup normalizeProxyGroupUrl(ProxyGroup group, const QString &fallback);
// The same for all groups and proxy providers that name an address.
void normalizeHealthCheckUrls(Json &document, const QString &fallback);
