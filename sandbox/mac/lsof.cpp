/*
 * Finds the processes that listen on a TCP port in two steps through /proc: the socket tables give
 * the inodes of the port's listening sockets, and the links in each process's fd directory show
 * who holds one of them.
 */
#include <fstream>
#include <iterator>
#include <set>
#include <sstream>

#include "tools.h"

namespace fs = std::filesystem;

namespace {

// As the links below /proc/PID/fd name them.
std::set<std::string> listeningSockets(int port) {
  std::set<std::string> sockets;
  for (const char *table : {"/proc/net/tcp", "/proc/net/tcp6"}) {
    std::ifstream file(table);
    std::string line;
    std::getline(file, line);  // the heading
    while (std::getline(file, line)) {
      std::istringstream words(line);
      const std::vector<std::string> columns(std::istream_iterator<std::string>(words), {});
      const std::string &address = columns.at(1), &state = columns.at(3), &inode = columns.at(9);
      // State 0A is listening. The port follows the colon in hexadecimal: "0100007F:1F90" is port
      // 8080.
      if (state == "0A" && std::stoi(address.substr(address.find(':') + 1), nullptr, 16) == port)
        sockets.insert("socket:[" + inode + "]");
    }
  }
  return sockets;
}

// Processes of others keep theirs to themselves, and some end while we look.
bool holdsOneOf(const std::set<std::string> &sockets, const fs::path &process) {
  std::error_code error;
  for (fs::directory_iterator file(process / "fd", error), end; !error && file != end; file.increment(error)) {
    std::error_code gone;
    // A link that can't be read gives an empty path, which is not in the set, so the search goes
    // on.
    if (sockets.contains(fs::read_symlink(*file, gone))) return true;
  }
  return false;
}

std::set<int> holdersOf(const std::set<std::string> &sockets) {
  std::set<int> processes;
  for (const fs::directory_entry &entry : fs::directory_iterator("/proc")) {
    // Names that aren't numbers, such as "net", give 0 and are passed over.
    const int process = std::atoi(entry.path().filename().c_str());
    if (process > 0 && holdsOneOf(sockets, entry.path())) processes.insert(process);
  }
  return processes;
}

}  // namespace

// Looks at the real sockets.
Answer tools::lsof(Mac &, const Call &call) {
  const std::vector<std::string> &arguments = call.arguments;
  const std::string wanted = "-iTCP:";
  const int port =
      arguments.size() == 5 && arguments[2].starts_with(wanted) ? std::atoi(arguments[2].c_str() + wanted.size()) : 0;
  // The argument is built again from the number, so that "-iTCP:80x", which atoi reads as 80,
  // doesn't match.
  if (port == 0 ||
      arguments != std::vector<std::string>{"-nP", "-a", wanted + std::to_string(port), "-sTCP:LISTEN", "-Fp"})
    return notSimulated(call);

  const std::set<std::string> sockets = listeningSockets(port);
  // Exit code 1 without text stays the answer if nobody listens or no holder can be seen. The
  // first holder turns it into 0, and each adds a line such as "p123".
  Answer answer{1};
  if (sockets.empty()) return answer;
  for (const int process : holdersOf(sockets)) answer = {0, answer.out + "p" + std::to_string(process) + "\n"};
  return answer;
}
