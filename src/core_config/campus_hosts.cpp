#include "campus_hosts.h"

static OrderedMap<QString, QString> chosenHosts(const AppSettingProps &settings) {
  return settings.campusHostsByOperator.value(settings.campusOperator);
}

bool isCampusNetworkActive(const AppSettingProps &settings) {
  return settings.campusNetworkEnabled && !chosenHosts(settings).isEmpty();
}

PatchClashConfig applyCampusNetworkOverride(PatchClashConfig patch, const AppSettingProps &settings) {
  if (!isCampusNetworkActive(settings)) return patch;
  for (const auto &[host, address] : chosenHosts(settings)) patch.hosts.insert(host, address);
  patch.dns.enable = true;
  patch.dns.useHosts = true;
  return patch;
}
