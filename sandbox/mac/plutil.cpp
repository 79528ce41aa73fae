#include <nlohmann/json.hpp>

#include "tools.h"

Answer tools::plutil(Mac &mac, const Call &call) {
  const std::vector<std::string> services{
      "-extract", "NetworkServices", "json", "-o", "-", "/Library/Preferences/SystemConfiguration/preferences.plist"};
  if (call.arguments != services) return notSimulated(call);

  nlohmann::ordered_json answer = nlohmann::ordered_json::object();
  for (const NetworkService &service : mac.services)
    answer[service.id] = {{"UserDefinedName", service.name},
                          {"Proxies", {{"ProxyAutoDiscoveryEnable", service.discovery ? 1 : 0}}}};
  return {0, answer.dump() + "\n"};
}
