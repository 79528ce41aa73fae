#include "tools.h"

Answer tools::swVers(Mac &mac, const Call &call) {
  if (call.arguments != std::vector<std::string>{"-productVersion"}) return notSimulated(call);
  return {0, mac.version + "\n"};
}
