/*
 * Describes the network service on a device as "ipconfig getsummary" does; a device without a
 * service gives exit code 1 and no text.
 */
#include <algorithm>

#include "tools.h"

Answer tools::ipconfig(Mac &mac, const Call &call) {
  if (call.arguments.size() != 2 || call.arguments[0] != "getsummary") return notSimulated(call);
  const auto service = std::ranges::find(mac.services, call.arguments[1], &NetworkService::device);
  if (service == mac.services.end()) return {1};
  const std::string type = service->port == "Wi-Fi" ? "WiFi" : "Ethernet";
  // Without a network name the whole line is left out.
  const std::string ssid = service->ssid.empty() ? "" : "  SSID : " + service->ssid + "\n";
  return {0, "<dictionary> {\n  InterfaceType : " + type + "\n" + ssid + "}\n"};
}
