#pragma once

#include "json.h"
#include "records/core_settings.h"

struct AppSettingProps;

// On networks that interfere with the connections to nodes, these are reached by addresses of their own. The backend
// gives a table of them for each entry route, which bears the name of a network operator.

// From an operator to a table from host to address.
using CampusHosts = OrderedMap<QString, OrderedMap<QString, QString>>;

struct CampusNetworkConfig {
  CampusHosts hostsByOperator;

  // From the content of the remote configuration. Lines that are none are left out; throws FormatError if nothing
  // remains, unless the operator has taken all routes away.
  static CampusNetworkConfig fromJson(const Json &content);
};

QStringList campusOperatorsWithHosts(const CampusHosts &hosts);

// The chosen one if it has hosts, else the first that has; empty if none has.
QString effectiveCampusOperator(const QString &chosen, const CampusHosts &hosts);

// Takes the tables over, and ends the mode if there are none.
void applyCampusNetworkConfig(AppSettingProps &settings, const CampusNetworkConfig &config);

// Whether the mode is switched on, and there are addresses for the chosen operator.
bool isCampusNetworkActive(const AppSettingProps &settings);

// Puts the addresses into the core's hosts. They win over those of the user.
PatchClashConfig applyCampusNetworkOverride(PatchClashConfig patch, const AppSettingProps &settings);
