/*
 * Answers for chown, chmod and stat from two lists of paths in the simulated state: files that
 * belong to root, and those that have the set-user-id bit as well. chown puts a file into the
 * first list, chmod moves it on to the second, and stat turns its place into the text that it
 * prints. open only looks whether a file exists.
 */
#include <algorithm>

#include "tools.h"

// Owner and mode of files. They exist in the state alone: the files themselves stay as they are.

namespace {

using Texts = std::vector<std::string>;

bool contains(const Texts &files, const std::string &file) { return std::ranges::find(files, file) != files.end(); }

// The lists compare plain texts, so "/a/../b" and "/b" have to become the same one. Links aren't
// followed.
std::string fullPath(const std::string &path) { return std::filesystem::absolute(path).lexically_normal(); }

bool isMissing(const std::string &path) { return !std::filesystem::exists(path); }

}  // namespace

Answer tools::chown(Mac &mac, const Call &call) {
  if (call.arguments.size() != 2 || call.arguments[0] != "root:admin") return notSimulated(call);
  const std::string &path = call.arguments[1];
  if (isMissing(path)) return {1, "", "chown: " + path + ": No such file or directory\n"};
  if (!call.asRoot) return {1, "", "chown: " + path + ": Operation not permitted\n"};
  const std::string file = fullPath(path);
  std::erase(mac.privileged, file);  // a new owner takes the set-user-id bit away
  if (!contains(mac.ownedByRoot, file)) mac.ownedByRoot.push_back(file);
  return {};
}

Answer tools::chmod(Mac &mac, const Call &call) {
  const Texts &arguments = call.arguments;
  const bool addsRule = arguments.size() == 4 && arguments[0] == "-R" && arguments[1] == "+a";
  if (!addsRule && (arguments.size() != 2 || arguments[0] != "+sx")) return notSimulated(call);
  const std::string &path = arguments.back();
  if (isMissing(path)) return {1, "", "chmod: " + path + ": No such file or directory\n"};
  // The rule is accepted without root and leaves no trace in the state.
  if (addsRule) return {};

  const std::string file = fullPath(path);
  // A file outside the first list, one that already has the bit included, stays as it is, and the
  // call still succeeds.
  if (!contains(mac.ownedByRoot, file)) return {};
  if (!call.asRoot) return {1, "", "chmod: Unable to change file mode on " + path + ": Operation not permitted\n"};
  // Taken from one list before it enters the other, so that it isn't in both. After chown and
  // chmod, stat() prints "-rwsr-sr-x"; another chown leads back to "-rwxr-xr-x".
  std::erase(mac.ownedByRoot, file);
  mac.privileged.push_back(file);
  return {};
}

Answer tools::stat(Mac &mac, const Call &call) {
  if (call.arguments.size() != 3 || call.arguments[0] != "-f" || call.arguments[1] != "%Su:%Sg %Sp")
    return notSimulated(call);
  const std::string &path = call.arguments[2];
  if (isMissing(path)) return {1, "", "stat: " + path + ": stat: No such file or directory\n"};
  const std::string file = fullPath(path);
  if (contains(mac.privileged, file)) return {0, "root:admin -rwsr-sr-x\n"};
  return {0, contains(mac.ownedByRoot, file) ? "root:admin -rwxr-xr-x\n" : "user:staff -rwxr-xr-x\n"};
}

Answer tools::open(Mac &, const Call &call) {
  if (call.arguments.size() != 1) return notSimulated(call);
  const std::string &path = call.arguments[0];
  if (path.starts_with("http://") || path.starts_with("https://")) return {};  // a browser takes it
  if (isMissing(path)) return {1, "", "The file " + path + " does not exist.\n"};
  return {};
}
