#pragma once

#include "deployment_settings.h"
#include "records/settings.h"

inline constexpr int defaultMixedPort = 17980;

// The configuration that a stored one is laid over: fromJson(json, storedConfigDefaults(…)).
Config storedConfigDefaults(const DeploymentSettings &deployment);

// The configuration when none is stored.
Config defaultConfig(const DeploymentSettings &deployment);

// Hosts of this computer and its local network, which always bypass the proxy.
QStringList localBypassDomains();
