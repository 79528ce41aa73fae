#pragma once

#include "state.h"

// Each tool is a function from what it was asked to what it says, and may change the Mac.

struct Call {
  std::string tool;
  std::vector<std::string> arguments;
  std::string input;
  bool asRoot = false;
};

struct Answer {
  int exit = 0;
  std::string out;
  std::string err;
};

// What the real tool might do, but this one doesn't.
Answer notSimulated(const Call &call);

namespace tools {
Answer chmod(Mac &mac, const Call &call);
Answer chown(Mac &mac, const Call &call);
Answer ipconfig(Mac &mac, const Call &call);
Answer lsof(Mac &mac, const Call &call);
Answer networksetup(Mac &mac, const Call &call);
Answer open(Mac &mac, const Call &call);
Answer plutil(Mac &mac, const Call &call);
Answer ps(Mac &mac, const Call &call);
Answer route(Mac &mac, const Call &call);
Answer scutil(Mac &mac, const Call &call);
Answer security(Mac &mac, const Call &call);
Answer stat(Mac &mac, const Call &call);
Answer swVers(Mac &mac, const Call &call);
}  // namespace tools
