#include <algorithm>
#include <fstream>
#include <iterator>

#include "tools.h"

// Looks at the real processes.
Answer tools::ps(Mac &, const Call &call) {
  const std::vector<std::string> &arguments = call.arguments;
  if (arguments.size() != 4 || arguments[0] != "-o" || arguments[1] != "command=" || arguments[2] != "-p")
    return notSimulated(call);
  std::ifstream file("/proc/" + arguments[3] + "/cmdline");
  std::string words{std::istreambuf_iterator<char>(file), {}};  // each ends with a zero
  if (words.empty()) return {1};
  words.pop_back();
  std::ranges::replace(words, '\0', ' ');
  return {0, words + "\n"};
}
