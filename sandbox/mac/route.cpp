#include "tools.h"

Answer tools::route(Mac &mac, const Call &call) {
  if (call.arguments != std::vector<std::string>{"-n", "get", "default"}) return notSimulated(call);
  const NetworkService *primary = primaryService(mac);
  if (!primary) return {1, "", "route: writing to routing socket: not in table\n"};
  return {0, "   route to: default\ndestination: default\n    gateway: 192.168.1.1\n  interface: " + primary->device +
                 "\n      flags: <UP,GATEWAY,DONE,STATIC,PRCLONING,GLOBAL>\n"};
}
