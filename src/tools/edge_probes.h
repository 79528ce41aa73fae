#pragma once

#include "cloudflare_ip_optimizer.h"
#include "deployment.h"

struct AppState;
class HttpRequestService;
class RemoteConfigService;

// The search's questions, asked of the real network. Its connections go past the core, since they measure the way
// there.
CloudflareIpOptimizer::Probes edgeProbes(const AppState &state, const Deployment::Cloudflare &addresses,
                                         HttpRequestService &http, RemoteConfigService &config);

// What the answer to a download tells of the data centre.
QString parseColo(const QString &header);
