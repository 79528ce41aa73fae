#pragma once

#include "records/settings.h"

// On networks that interfere with the connections to nodes, these are reached by addresses of their own. The backend
// gives a table of them for each operator.

// Whether that is switched on, and there are addresses for the chosen operator.
bool isCampusNetworkActive(const AppSettingProps &settings);

// Puts the addresses into the core's hosts. They win over those of the user.
PatchClashConfig applyCampusNetworkOverride(PatchClashConfig patch, const AppSettingProps &settings);
